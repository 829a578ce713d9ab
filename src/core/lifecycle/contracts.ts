import { getInjectable } from "#core/container/injectable.ts";

export const loadingOfApplicationInjectable = getInjectable({
  id: "loading-of-application",
  instantiate: () => {
    const { promise: loaded, resolve: markAsLoaded } = Promise.withResolvers<void>();

    return { loaded, markAsLoaded };
  },
});

export const waitUntilApplicationHasLoadedInjectable = getInjectable({
  id: "wait-until-application-has-loaded",
  instantiate: (di) => {
    const { loaded } = di.inject(loadingOfApplicationInjectable);

    return () => loaded;
  },
});

/** What closing waits for: nothing without a start, nor after one that was given up. */
export const startUnderWayInjectable = getInjectable({
  id: "start-under-way",
  instantiate: (): { promise: Promise<void> | undefined } => ({ promise: undefined }),
});
