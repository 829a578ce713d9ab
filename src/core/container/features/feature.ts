import type { IComputedValue, IObservableValue } from "mobx";
import { getInjectablesOf } from "../bunch.ts";
import type { Changing, Di2 } from "../di.ts";
import { getInjectionToken2 } from "../injection-token.ts";

/** The part that a package adds to a process, and the features that must be there before it. */
export type FeatureDeclaration = {
  /** Also the id of the scope that the feature's injectables are in. */
  readonly id: string;
  readonly register: (di: Di2) => void;
  readonly dependencies?: readonly Feature[];
};

export type Feature = FeatureDeclaration & { readonly [isFeatureMark]: true };

const isFeatureMark = Symbol("is-feature");

/**
 * Declares the feature of a package:
 *
 *     export const timersFeature = getFeature({
 *       id: "timers",
 *       register: (di) => registerInjectablesFromModules(di, [delayModule, backoffModule]),
 *       dependencies: [withAutoDisposeFeature],
 *     });
 */
export const getFeature = (declaration: FeatureDeclaration): Feature => ({
  ...declaration,
  [isFeatureMark]: true,
});

export const isFeature = (value: unknown): value is Feature =>
  typeof value === "object" && value !== null && isFeatureMark in value;

/** Registers every injectable that the modules export, by itself or in bunches, each once. */
export const registerInjectablesFromModules = (
  di: Pick<Changing, "register">,
  modules: readonly object[],
): void =>
  di.register(...new Set(getInjectablesOf(modules.flatMap((module) => Object.values(module)))));

/** An observable boolean: anything whose current value can be read reactively. */
export type Flag = Pick<IComputedValue<boolean> | IObservableValue<boolean>, "get">;

/**
 * A feature is registered only while every flag on this token, specialised by its id, holds. Another feature
 * brings the flag, one that main and windows list by itself: a flag that left with the feature would let it
 * come back.
 */
export const featureFlagInjectionToken = getInjectionToken2<() => Flag>({
  id: "feature-flag",
  cardinality: "zero-or-many",
})((featureId: string) =>
  getInjectionToken2<() => Flag>({
    id: `feature-flag-${featureId}`,
    speciality: featureId,
    cardinality: "zero-or-many",
  })(),
);

/** Called when a feature could not be registered as its conditions came to hold. */
export const featureRegistrationFailureInjectionToken = getInjectionToken2<
  () => (failure: { readonly feature: Feature; readonly error: unknown }) => void
>({ id: "feature-registration-failure", cardinality: "zero-or-many" })();
