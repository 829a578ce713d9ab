/*
 * Starts stubs of both processes and follows the system's theme type from main to a window, by
 * request and by message.
 */
import { observable, runInAction } from "mobx";
import { expect, it } from "vitest";
import { operatingSystemThemeStateInjectable } from "#core/desktop-operations/main/contracts.ts";
import {
  getMessageChannelListenerInjectable,
  requestFromChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { getApplicationStubForTesting } from "#testing/application-stub.ts";
import { substitute } from "#testing/overrides.ts";
import {
  initialSystemThemeTypeChannel,
  systemThemeTypeUpdateChannel,
  type ThemeType,
} from "../contracts.ts";
import { themeMainFeature } from "./feature.ts";

it("tells windows whether the system is dark or light, and when that changes", async () => {
  const { mainDi, rendererDi, startApplication } = getApplicationStubForTesting({
    mainFeatures: [themeMainFeature],
    rendererFeatures: [messagingFeature],
  });
  const systemTheme = observable.box<ThemeType>("light");
  const heard: ThemeType[] = [];
  // An observable box takes the place of the system's state, so the test can switch it at will.
  substitute(mainDi, operatingSystemThemeStateInjectable, systemTheme);
  rendererDi.register(
    getMessageChannelListenerInjectable({
      id: "hear",
      channel: systemThemeTypeUpdateChannel,
      getHandler: () => (type) => heard.push(type),
    }),
  );
  await startApplication();

  const ask = rendererDi.inject(requestFromChannelInjectionToken);
  expect(await ask(initialSystemThemeTypeChannel)).toBe("light");

  // The autorun in main runs as soon as the action ends, so nothing is awaited. It has already
  // sent a type at the start, hence the look at the last message only.
  runInAction(() => systemTheme.set("dark"));
  expect(heard.at(-1)).toBe("dark");
});
