import { make } from "#core/container/injectable.ts";

export const loadingOfApplicationInjectable = make("loading-of-application", () => {
  const { promise: loaded, resolve: markAsLoaded } = Promise.withResolvers<void>();

  return { loaded, markAsLoaded };
});

export const waitUntilApplicationHasLoadedInjectable = make(
  "wait-until-application-has-loaded",
  (di) => {
    const { loaded } = di.inject(loadingOfApplicationInjectable);

    return () => loaded;
  },
);

/** The start that closing waits for: nothing without one, nor after one that was given up. */
export const startUnderWayInjectable = make(
  "start-under-way",
  (): { promise: Promise<void> | undefined } => ({ promise: undefined }),
);
