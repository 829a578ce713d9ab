import { reaction, runInAction } from "mobx";
import { registerMobX } from "#core/container/reactive/register-mobx.ts";
import { getInjectable2 } from "../injectable.ts";
import { type Feature, featureRegistrationFailureInjectionToken } from "./feature.ts";
import {
  featureCanBeRegisteredInjectable,
  featureIsExplicitlyRegisteredStateInjectable,
  featureRegistrationSucceededStateInjectable,
} from "./feature-conditions.ts";
import {
  deregisterWithDependencies,
  type FeatureDi,
  featureContextMapInjectable,
  registerWithDependencies,
} from "./feature-context.ts";
import {
  registerShouldHappenInjectable,
  registerShouldHappenOverrideInjectable,
} from "./feature-flagged.ts";

const featureRegistrationDisposerMapInjectable = getInjectable2({
  id: "feature-registration-disposer-map",
  instantiate: () => () => new Map<Feature, () => void>(),
});

/** How often each feature was asked for, and not taken back since. */
const featureRegistrationCountsInjectable = getInjectable2({
  id: "feature-registration-counts",
  instantiate: () => () => new Map<Feature, number>(),
});

const autoRegistrationsAreDoneInjectable = getInjectable2({
  id: "auto-registrations-are-done",
  instantiate: () => () => undefined,
});

const prepare = (di: FeatureDi) => {
  if (di.hasRegistrations(autoRegistrationsAreDoneInjectable)) {
    return;
  }

  di.register(autoRegistrationsAreDoneInjectable);
  registerMobX(di);
  di.register(
    featureIsExplicitlyRegisteredStateInjectable,
    featureRegistrationSucceededStateInjectable,
    featureCanBeRegisteredInjectable,
    featureContextMapInjectable,
    featureRegistrationDisposerMapInjectable,
    featureRegistrationCountsInjectable,
    registerShouldHappenInjectable,
    registerShouldHappenOverrideInjectable,
  );
};

/**
 * Registers features, their dependencies first, and from then on keeps each registered exactly while its
 * flags hold and its dependencies may be registered.
 */
export const registerFeature = (di: FeatureDi, ...features: readonly Feature[]): void =>
  runInAction(() => {
    prepare(di);

    for (const feature of features) {
      registerExplicitly(di, feature);
    }
  });

/** A feature that fails is not tried again. */
const registerOrGiveUp = (di: FeatureDi, feature: Feature) => {
  try {
    registerWithDependencies(di, feature);
  } catch (error) {
    di.inject(featureRegistrationSucceededStateInjectable, feature).set(false);
    throw error;
  }
};

const registerExplicitly = (di: FeatureDi, feature: Feature) => {
  const disposers = di.inject(featureRegistrationDisposerMapInjectable);
  const isExplicitlyRegistered = di.inject(featureIsExplicitlyRegisteredStateInjectable, feature);
  const counts = di.inject(featureRegistrationCountsInjectable);

  isExplicitlyRegistered.set(true);

  if (!disposers.has(feature)) {
    disposers.set(feature, registerWhilePossible(di, feature));
  }

  counts.set(feature, (counts.get(feature) ?? 0) + 1);
};

/** Registers a feature at once if it may be, and then follows whether it may. Ends when nobody wants it. */
const registerWhilePossible = (di: FeatureDi, feature: Feature) => {
  const isExplicitlyRegistered = di.inject(featureIsExplicitlyRegisteredStateInjectable, feature);
  const canBeRegistered = di.inject(featureCanBeRegisteredInjectable, feature);
  let isRegistered = canBeRegistered.get();

  if (isRegistered) {
    registerOrGiveUp(di, feature);
  }

  const stop = reaction(
    () => ({ isWanted: isExplicitlyRegistered.get(), canBeRegistered: canBeRegistered.get() }),
    (now) => {
      if (!now.isWanted) {
        stop();
        di.inject(featureRegistrationDisposerMapInjectable).delete(feature);
      }

      if (now.canBeRegistered === isRegistered) {
        return;
      }

      isRegistered = now.canBeRegistered;

      if (!isRegistered) {
        deregisterWithDependencies(di, feature);

        return;
      }

      try {
        registerOrGiveUp(di, feature);
      } catch (error) {
        stop();
        tellFailure(di, feature, error);
      }
    },
    // It begins when the action ends, and a feature that came after this one may bring a flag for it.
    { fireImmediately: true },
  );

  return stop;
};

const tellFailure = (di: FeatureDi, feature: Feature, error: unknown) => {
  for (const tell of di.injectMany(featureRegistrationFailureInjectionToken)) {
    try {
      tell({ feature, error });
    } catch {
      // Whoever listens for failures must not cause one.
    }
  }
};

/**
 * Takes back that the features were asked for. Each leaves once that holds for everybody who asked for it,
 * with the last feature that depends on it.
 */
export const deregisterFeature = (di: FeatureDi, ...features: readonly Feature[]): void =>
  runInAction(() => {
    prepare(di);

    const counts = di.inject(featureRegistrationCountsInjectable);

    for (const feature of features) {
      const count = (counts.get(feature) ?? 1) - 1;

      if (count > 0) {
        counts.set(feature, count);
      } else {
        counts.delete(feature);
        di.inject(featureIsExplicitlyRegisteredStateInjectable, feature).set(false);
      }
    }
  });

/** Leaves the features as they are, and lets none follow its conditions any more. */
export const cleanupFeatureCore = (di: FeatureDi): void => {
  prepare(di);

  const disposers = di.inject(featureRegistrationDisposerMapInjectable);

  for (const stop of disposers.values()) {
    stop();
  }

  disposers.clear();
};
