import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable, getInjectable2 } from "#core/container/injectable.ts";
import {
  type AnyToken,
  getInjectionToken2,
  getServiceInjectionToken,
  type TypedSpecifier,
} from "#core/container/injection-token.ts";
import { getInjectableForInstantiable, type Instantiable } from "#core/container/instantiable.ts";
import { isErrorObject } from "#core/utilities/errors/errors.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import type { Place } from "#shell/sub-windows/kinds/places/contracts.ts";

// Navigation takes the user to a place: a kind of place, with what going there takes.

/** The name of a kind of places. For the compiler it is also about their parameters. */
export type NavigationTargetKind<Params = unknown> = TypedSpecifier<Params, string>;

/** `export const podLogsKind = getNavigationTargetKind<{ podId: string }>()("pod-logs");` */
export const getNavigationTargetKind =
  <Params = void>() =>
  (name: string): NavigationTargetKind<Params> =>
    name;

type ParamsIfAny<Params> = Params extends void ? [] : [params: Params];

export const placeOf = <Params>(
  kind: NavigationTargetKind<Params>,
  ...[params]: ParamsIfAny<Params>
): Place => ({ kind, params });

type Navigate<Params> = (params: Params, signal: AbortSignal) => Promise<unknown>;

export type NavigationTarget<Params = unknown> = {
  readonly navigate: Navigate<Params>;
  readonly preconditions: readonly Navigate<Params>[];
  /** When some are not waited for there: the others. */
  readonly preconditionsInWindowOfItsOwn?: readonly Navigate<Params>[];
  readonly isReachable: ((params: Params) => Reactive<boolean>) | undefined;
  readonly placeShown?: () => Params | undefined;
  readonly describe: (params: Params) => string;
  readonly window?: "application";
};

export type NavigationRequest<Params = unknown> = {
  readonly kind: NavigationTargetKind<Params>;
  readonly params: Params;
  readonly target: NavigationTarget<Params>;
};

/** Takes the user to a place of a kind: `di.inject(navigateToInjectionToken.for(podLogsKind))({ podId })` */
export const navigateToInjectionToken = getInjectionToken2<() => (params: never) => Promise<void>>({
  id: "navigate-to",
  cardinality: "zero-or-many",
})(<Params>(kind: NavigationTargetKind<Params>) =>
  getInjectionToken2<() => (...params: ParamsIfAny<Params>) => Promise<void>>({
    id: `navigate-to-${kind}`,
    speciality: kind,
    cardinality: "one",
  })(),
);

export const navigationTargetInjectionToken = getInjectionToken2<() => NavigationTarget<never>>({
  id: "navigation-target",
  cardinality: "zero-or-many",
})(<Params>(kind: NavigationTargetKind<Params>) =>
  getInjectionToken2<() => NavigationTarget<Params>>({
    id: `navigation-target-of-${kind}`,
    speciality: kind,
    cardinality: "zero-or-one",
  })(),
);

/** Resolves once the user is there. */
export const performNavigationInjectionToken =
  getServiceInjectionToken<<Params>(request: NavigationRequest<Params>) => Promise<void>>(
    "perform-navigation",
  );

/** Called with each place that the user has come to. */
export const afterNavigationInjectionToken = getInjectionToken2<() => (place: Place) => void>({
  id: "after-navigation",
  cardinality: "zero-or-many",
})();

/** Whether the navigation that is about to run opens its place in a window of its own. */
export const navigatingOpensInWindowOfItsOwnInjectionToken = getInjectionToken2<
  () => () => boolean
>({ id: "navigating-opens-in-window-of-its-own", cardinality: "zero-or-one" })();

/** The error of a navigation that a later one has overtaken. That is no failure to tell the user of. */
export class NavigationSupersededError extends Error {
  override readonly name = "NavigationSupersededError";
  /** Where the later navigation leads. */
  declare readonly supersededBy?: Promise<Place>;

  constructor(description: string, supersededBy?: Promise<Place>) {
    super(`Navigation "${description}" was superseded by a later navigation.`);

    if (supersededBy) {
      supersededBy.catch(() => {});
      this.supersededBy = supersededBy;
    }
  }
}

/** Also for an error of another copy of this code, as an extension may have. */
export const isNavigationSupersededError = (error: unknown): error is NavigationSupersededError =>
  isErrorObject(error) && error.name === "NavigationSupersededError";

type Precondition<Params> = Instantiable<() => Navigate<Params>, readonly AnyToken[]> & {
  /** For what a window that shows the place alone waits for by itself. */
  readonly notAwaitedInWindowOfItsOwn?: true;
};

/**
 * Declares a kind of places:
 *
 *     export const podLogsNavigation = getNavigationTargetInjectableBunch({
 *       kind: podLogsKind,
 *       preconditions: [clusterIsConnected],
 *       navigate: {
 *         consumptions: [openPodLogsInjectionToken],
 *         instantiate: (di) => () => ({ podId }) => di.inject(openPodLogsInjectionToken)()(podId),
 *       },
 *       describe: ({ podId }) => `Logs of ${podId}`,
 *     });
 */
export const getNavigationTargetInjectableBunch = <
  Params,
  const NavigateConsumptions extends readonly AnyToken[] = readonly [],
  const ReachableConsumptions extends readonly AnyToken[] = readonly [],
  const ShownConsumptions extends readonly AnyToken[] = readonly [],
>({
  kind,
  navigate,
  preconditions = [],
  isReachable,
  placeShown,
  describe = () => kind,
  window,
}: {
  readonly kind: NavigationTargetKind<Params>;
  /** Shows the place, and resolves once it is shown. Looks at the signal after each wait. */
  readonly navigate: Instantiable<() => Navigate<Params>, NavigateConsumptions>;
  /** What must hold first, in this order: that the cluster is connected, say. */
  readonly preconditions?: readonly Precondition<Params>[];
  /** Whether the user can come back to the place now. */
  readonly isReachable?: Instantiable<
    () => (params: Params) => Reactive<boolean>,
    ReachableConsumptions
  >;
  /** The place of this kind that the user is at now, or nothing. */
  readonly placeShown?: Instantiable<() => () => Params | undefined, ShownConsumptions>;
  /** Names the place in the history. */
  readonly describe?: (params: Params) => string;
  /** For a place that only the application window can show. */
  readonly window?: "application";
}) => {
  const name: string = kind;
  const navigateInjectable = getInjectableForInstantiable(
    `navigation-target-navigate-${name}`,
    navigate,
  );
  const preconditionInjectables = preconditions.map((precondition, index) =>
    getInjectableForInstantiable(`navigation-target-precondition-${name}-${index}`, precondition),
  );
  const isReachableInjectable =
    isReachable &&
    getInjectableForInstantiable(`navigation-target-is-reachable-${name}`, isReachable);
  const placeShownInjectable =
    placeShown && getInjectableForInstantiable(`navigation-target-place-shown-${name}`, placeShown);

  const target = getInjectable({
    id: `navigation-target-${name}`,
    injectionToken: navigationTargetInjectionToken.for(kind),
    instantiate: (di): NavigationTarget<Params> => {
      const instances = preconditionInjectables.map((injectable) => di.inject(injectable));

      return {
        navigate: di.inject(navigateInjectable),
        preconditions: instances,
        ...(preconditions.some(({ notAwaitedInWindowOfItsOwn }) => notAwaitedInWindowOfItsOwn) && {
          preconditionsInWindowOfItsOwn: instances.filter(
            (_, index) => !preconditions[index]?.notAwaitedInWindowOfItsOwn,
          ),
        }),
        isReachable: isReachableInjectable && di.inject(isReachableInjectable),
        ...(placeShownInjectable && { placeShown: di.inject(placeShownInjectable) }),
        describe,
        ...(window && { window }),
      };
    },
  });

  return getInjectableBunch({
    _private: getInjectableBunch({
      navigate: navigateInjectable,
      preconditions: getInjectableBunch(preconditionInjectables),
      isReachable: isReachableInjectable,
      placeShown: placeShownInjectable,
    }),
    navigateTo: getInjectable2({
      id: `navigate-to-${name}`,
      injectionToken: navigateToInjectionToken.for(kind),
      consumptions: [performNavigationInjectionToken],
      instantiate:
        (di) =>
        () =>
        (...[params]) =>
          di.inject(performNavigationInjectionToken)()({
            kind,
            params: params as Params,
            target: di.inject(target)(),
          }),
    }),
    target,
  });
};
