import { observable, runInAction } from "mobx";
import { afterApplicationIsLoadedInjectionToken } from "#core/application/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { usingArm64TranslationInjectionToken } from "#core/desktop-operations/contracts.ts";
import {
  isMacInjectable,
  normalizedPlatformArchitectureInjectable,
} from "#core/platform/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";

export const firstRunPersistedStateInjectable = make("first-run-persisted-state", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["telemetry-use-cases", "first-run"],
    observable.box(true, { deep: false }),
  ),
);

export const firstRunStateInjectable = make("first-run-state", (di) =>
  di.inject(firstRunPersistedStateInjectable).promise(),
);

/** Tells whether a Mac runs the application as it is, or has to translate it. */
export const checkArm64TranslationInjectable = make("check-arm64-translation", (di) => async () => {
  const usingTranslation = await di.inject(usingArm64TranslationInjectionToken)();
  const isFirstRun = await di.inject(firstRunStateInjectable);
  const detectedArchitecture = di.inject(normalizedPlatformArchitectureInjectable);

  di.inject(tellTelemetryInjectionToken)({
    name: "macos-architecture",
    action: "check",
    userInteraction: false,
    params: {
      detectedArchitecture,
      binaryArchitecture: usingTranslation ? "x64" : detectedArchitecture,
      firstLaunch: isFirstRun.get(),
      usingTranslation,
    },
  });

  runInAction(() => isFirstRun.set(false));
});

export const afterAppLoadCheckArm64TranslationInjectable = getInjectable({
  id: "after-app-load-check-arm-64-translation",
  injectionToken: afterApplicationIsLoadedInjectionToken,
  tags: [applicationWindowOnly],
  instantiate: (di) => ({
    run: async () => {
      if (di.inject(isMacInjectable)) {
        await di.inject(checkArm64TranslationInjectable)();
      }
    },
  }),
});
