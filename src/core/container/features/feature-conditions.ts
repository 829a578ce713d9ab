import { computed, observable } from "mobx";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { getInjectable2 } from "../injectable.ts";
import { type Feature, featureFlagInjectionToken } from "./feature.ts";

/** Whether somebody asked for the feature itself, not only for one that depends on it. */
export const featureIsExplicitlyRegisteredStateInjectable = getInjectable2({
  id: "feature-is-explicitly-registered-state",
  instantiate: () => (_feature: Feature) => observable.box(true),
});

/** False for good once a registration of the feature failed. */
export const featureRegistrationSucceededStateInjectable = getInjectable2({
  id: "feature-registration-succeeded-state",
  instantiate: () => (_feature: Feature) => observable.box(true),
});

/** Whether a feature may be registered now, as a value that follows its flags and dependencies. */
export const featureCanBeRegisteredInjectable = getInjectable2({
  id: "feature-can-be-registered",
  consumptions: [computedInjectManyInjectionToken, featureFlagInjectionToken],
  instantiate: (di) => {
    const getIsExplicitlyRegistered = di.inject(featureIsExplicitlyRegisteredStateInjectable);
    const getHasSucceeded = di.inject(featureRegistrationSucceededStateInjectable);
    const computedInjectMany = di.inject(computedInjectManyInjectionToken)();

    const flagsOfAll = computedInjectMany(featureFlagInjectionToken);

    const getCanBeRegistered = (feature: Feature) => {
      const isExplicitlyRegistered = getIsExplicitlyRegistered(feature);
      const hasSucceeded = getHasSucceeded(feature);
      const getCanDependencyBeRegistered = di.inject(featureCanBeRegisteredInjectable);

      return computed(
        (): boolean =>
          isExplicitlyRegistered.get() &&
          // Few containers have flags at all, and to follow those of each feature takes long.
          (flagsOfAll.get().length === 0 ||
            computedInjectMany(featureFlagInjectionToken.for(feature.id))
              .get()
              .every((flag) => flag.get())) &&
          (feature.dependencies ?? []).every((dependency) =>
            getCanDependencyBeRegistered(dependency).get(),
          ) &&
          hasSucceeded.get(),
      );
    };

    return getCanBeRegistered;
  },
});
