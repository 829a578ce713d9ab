import { computed, observable, runInAction } from "mobx";
import {
  afterApplicationIsLoadedInjectionToken,
  beforeApplicationIsLoadingInjectionToken,
  beforeFrameStartsFirstInjectionToken,
  beforeFrameStartsSecondInjectionToken,
  onLoadOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import type { Container } from "#core/container/di.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { runManyInjectionToken } from "#core/run-many/contracts.ts";
import { containerOfWindowInjectionToken } from "#extensions/runtime/contracts.ts";
import { whatSubWindowsRenderIsLoadingInjectionToken } from "#shell/window-messaging/contracts.ts";

const phases = [
  beforeApplicationIsLoadingInjectionToken,
  beforeFrameStartsFirstInjectionToken,
  beforeFrameStartsSecondInjectionToken,
  onLoadOfApplicationInjectionToken,
  afterApplicationIsLoadedInjectionToken,
];

export const laterFeaturesAreLoadedInjectable = make("later-features-are-loaded", () =>
  observable.box(false),
);

/** What the areas bring that the first view does without may show in tabs and windows that are open already. */
export const laterFeaturesAreLoadingInjectable = getInjectable({
  id: "later-features-are-loading",
  injectionToken: whatSubWindowsRenderIsLoadingInjectionToken,
  instantiate: (di) => {
    const areLoaded = di.inject(laterFeaturesAreLoadedInjectable);

    return computed(() => !areLoaded.get());
  },
});

/** In milliseconds. */
const longestWait = 1_000;

/** The page has drawn what it could, such as the first list, and waits for others or for the user. */
const untilIdle = () =>
  new Promise((resolve) => requestIdleCallback(resolve, { timeout: longestWait }));

/** Brings the areas that the first view does without, and takes them through the phases of the start. */
export const loadLaterFeatures = async (di: Container): Promise<void> => {
  await untilIdle();
  const { laterWindowFeatures } = await import("./later-features.ts");
  di.register(provide(containerOfWindowInjectionToken, () => di));
  registerFeature(di, ...laterWindowFeatures);
  di.validate();
  const runMany = di.inject(runManyInjectionToken);

  // What has run before doesn't run again.
  for (const phase of phases) {
    await runMany(phase)();
  }

  runInAction(() => di.inject(laterFeaturesAreLoadedInjectable).set(true));
};
