import type { Di } from "../di.ts";
import { getInjectable2 } from "../injectable.ts";
import { type Feature, featureFlagInjectionToken } from "./feature.ts";

/** A container, or the di of an injectable made by `getInjectable`, whose scope the features then are in. */
export type FeatureDi = Pick<Di, "inject" | "injectMany" | "register" | "hasRegistrations">;

/** Who keeps a feature registered. */
type FeatureContext = {
  readonly register: () => void;
  readonly deregister: () => void;
  numberOfRegistrations: number;
  readonly dependedBy: Map<Feature, number>;
};

export const featureContextMapInjectable = getInjectable2({
  id: "feature-context-map",
  instantiate: () => () => new Map<Feature, FeatureContext>(),
});

const createContext = (di: FeatureDi, feature: Feature): FeatureContext => {
  const scopeInjectable = getInjectable2({
    id: feature.id,
    instantiate: (scope) => (): FeatureContext => ({
      register: () => {
        feature.register(scope);

        if (scope.registeredInLocalScopeSubtree(featureFlagInjectionToken.for(feature.id))) {
          throw new Error(
            `Feature "${feature.id}" brings its own flag, which would come and go with it.`,
          );
        }
      },
      deregister: () => {
        // The scope that the feature was registered in may have left, and taken it along.
        if (scope.hasRegistrations(scopeInjectable)) {
          scope.deregister(scopeInjectable);
        }
      },
      numberOfRegistrations: 0,
      dependedBy: new Map(),
    }),
  });

  di.register(scopeInjectable);

  return di.inject(scopeInjectable);
};

/** Registers a feature after its dependencies. What is there already is only counted again. */
export const registerWithDependencies = (di: FeatureDi, feature: Feature): void => {
  try {
    holdFeature(di, feature);
  } catch (error) {
    try {
      deregisterWithDependencies(di, feature);
    } catch {
      // What failed first says more.
    }

    throw error;
  }
};

const holdFeature = (di: FeatureDi, feature: Feature, dependent?: Feature): void => {
  const contexts = di.inject(featureContextMapInjectable);
  const existing = contexts.get(feature);
  const context = existing ?? createContext(di, feature);
  contexts.set(feature, context);
  context.numberOfRegistrations++;

  if (dependent) {
    context.dependedBy.set(dependent, (context.dependedBy.get(dependent) ?? 0) + 1);
  }

  if (existing) {
    return;
  }

  for (const dependency of feature.dependencies ?? []) {
    try {
      holdFeature(di, dependency, feature);
    } catch (error) {
      throw new Error(
        `Failed to register dependency of "${feature.id}": ${error instanceof Error ? error.message : error}`,
        { cause: error },
      );
    }
  }

  context.register();
};

/** Lets go of a feature. It leaves with its last holder, and before the dependencies that it holds. */
export const deregisterWithDependencies = (
  di: FeatureDi,
  feature: Feature,
  dependent?: Feature,
): void => {
  const contexts = di.inject(featureContextMapInjectable);
  const context = contexts.get(feature);

  if (!context) {
    return;
  }

  if (dependent) {
    const holds = context.dependedBy.get(dependent) ?? 0;

    // A feature that fails leaves before it holds all of its dependencies.
    if (holds === 0) {
      return;
    }

    if (holds > 1) {
      context.dependedBy.set(dependent, holds - 1);
    } else {
      context.dependedBy.delete(dependent);
    }
  }

  context.numberOfRegistrations--;

  if (context.numberOfRegistrations > 0) {
    return;
  }

  contexts.delete(feature);

  try {
    context.deregister();
  } finally {
    for (const dependency of feature.dependencies ?? []) {
      deregisterWithDependencies(di, dependency, feature);
    }
  }
};
