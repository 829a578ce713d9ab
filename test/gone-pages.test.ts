/*
 * Checks that the main process stops computing a channel's value once the page that followed it
 * has reloaded, crashed or closed. A MobX box is the value, and its hooks keep isComputing up to
 * date for the tests to poll. Desktop, container and channel are set up once for all cases, so a
 * case has to end unobserved or the next one starts from a wrong state.
 */
import { observable, onBecomeObserved, onBecomeUnobserved } from "mobx";
import { afterAll, beforeAll, expect, it } from "vitest";
import { startApplicationInjectionToken } from "#core/application/contracts.ts";
import {
  computedChannelAdministrationChannel,
  getComputedChannelObserverInjectable,
} from "#core/computed-channels/contracts.ts";
import { computedChannelFeatureForMain } from "#core/computed-channels/main/feature.ts";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { provide } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { getComputedChannel } from "#core/messaging/contracts.ts";
import { messagingFeatureForMain } from "#core/messaging/main/feature.ts";
import type { DesktopWindow } from "#desktop/main/windows/desktop-window.ts";
import { runInPage, startTestDesktop, type TestDesktop } from "./start-test-desktop.ts";

const newsChannel = getComputedChannel<string>("news");

let desktop: TestDesktop;
let isComputing = false;

beforeAll(async () => {
  desktop = await startTestDesktop();
  const news = observable.box("rain");
  // MobX calls this when the box gets its first observer and the counterpart below when it loses
  // its last, so the flag tells whether anybody follows at all.
  onBecomeObserved(news, () => {
    isComputing = true;
  });
  onBecomeUnobserved(news, () => {
    isComputing = false;
  });

  const di = createContainer("main");
  registerFeature(di, messagingFeatureForMain, computedChannelFeatureForMain);
  // Registered before the application starts, so that it runs with the test's desktop and knows
  // the channel.
  di.register(
    provide(desktopInjectionToken, () => desktop),
    getComputedChannelObserverInjectable(newsChannel, () => news),
  );
  await di.inject(startApplicationInjectionToken)();
});

afterAll(() => desktop.stop());

it.each<[string, (window: DesktopWindow) => Promise<unknown>]>([
  ["reloads", (window) => window.reload()],
  ["crashes", (window) => window.endProcess()],
  ["closes", (window) => window.close()],
])("computes nothing for a page that %s", async (_how, leave) => {
  const window = await desktop.openPage();
  // The message by which a page says that it follows a channel, written by hand so that the page
  // needs no observer of its own.
  const following = {
    observationId: "page-1",
    channelId: newsChannel.id,
    status: "became-observed",
  };
  await runInPage(
    window,
    `main.send("${computedChannelAdministrationChannel.id}", ${JSON.stringify(following)})`,
  );
  // Without this wait the last check could pass before the page was ever followed, as the flag is
  // false then too.
  await expect.poll(() => isComputing).toBe(true);

  await leave(window);

  await expect.poll(() => isComputing).toBe(false);
});
