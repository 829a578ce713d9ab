import { once, partition } from "es-toolkit";
import { comparer, computed, type ObservableMap, reaction, runInAction } from "mobx";
import type { Log } from "#core/logging/contracts.ts";
import { disposer } from "#core/utilities/events/disposer.ts";
import { withConcurrencyLimit } from "#core/utilities/promises/concurrency.ts";
import { createObservableSet } from "#core/utilities/reactive/observable-set.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import { noop } from "#core/utilities/values/defined.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import type { KubeApi } from "#kube/api/kube-api.ts";
import { getErrorStatus } from "#kube/api/kube-status.ts";
import { isForTooLargeAnswer } from "#kube/api/read-answer.ts";
import { nextWatchRetryDelay } from "#kube/api/watch.ts";
import type { BaseKubeObjectStore, FailedLoadError } from "./base-store.ts";
import type { SubscribeOptions } from "./contracts.ts";
import type { NamespaceWatches } from "./namespace-watches.ts";
import { createStoreFailures } from "./store-failures.ts";

type Dependencies = {
  readonly clusterId: string;
  readonly clusterIsReady: Reactive<boolean>;
  /** Whether the cluster is known to serve the kind, as it was when it was last asked. Reactive. */
  readonly isServed: (api: KubeApi) => boolean;
  /** Whether the user has disconnected it, or not connected it yet. */
  readonly isDisconnected: Reactive<boolean>;
  /** Those that the user looks at. */
  readonly namespacesToFetch: Reactive<readonly string[]>;
  readonly namespaceWatches: NamespaceWatches;
  /** Every change means that watches are to begin anew. */
  readonly reestablishSignal: Reactive<number>;
  /** What has gone wrong lately, in words, by the store. */
  readonly failures: ObservableMap<BaseKubeObjectStore, readonly string[]>;
  readonly delay: (milliseconds: number, signal: AbortSignal) => Promise<void>;
  /** In milliseconds, after which a store that nobody needs is emptied. A large cluster takes much memory. */
  readonly longestUselessness?: number;
  /** Called after a large store was emptied. */
  readonly releaseMemory: () => void;
  readonly logInfo: Log;
};

/**
 * In milliseconds, after the server has refused the login. Servers that start do so for a moment, and others take over
 * the address. By then main has found out whether the login has expired, which ends all requests.
 */
const pauseAfterFirstRefusal = 20_000;

/** In milliseconds, while the server goes on to refuse the login, or does not know the kind. */
const pauseAfterRefusal = 90_000;

/** In milliseconds, while a kind may be back soon, as that of an add-on that is installed anew. */
const pauseWhileKindIsMissing = 3_000;

/** After so many attempts, a kind that the server does not know is one that has gone. */
const mostQuickAttempts = 20;

/**
 * In milliseconds, while the server fails. A watch would pause for up to five minutes, and the user see old rows so long
 * after all works again.
 */
const longestPause = 30_000;

/** So many take some 20 MB. */
const manyItems = 5_000;

/** In milliseconds, before namespaces are asked again that the user may not see. Clusters keep records of it. */
const pauseWhileForbidden = 5 * 60_000;

/**
 * Keeps a store loaded and current while anybody subscribes to it. All subscribers share one load and one
 * watch, of the namespaces that any of them needs. Gives the function that subscribes.
 */
export const keepStore = (
  store: BaseKubeObjectStore,
  {
    clusterId,
    clusterIsReady,
    isServed,
    isDisconnected,
    namespacesToFetch,
    namespaceWatches,
    reestablishSignal,
    failures,
    delay,
    longestUselessness = 5 * 60_000,
    releaseMemory,
    logInfo,
  }: Dependencies,
) => {
  const { apiBase } = store.api;
  const subscribers = createObservableSet<SubscribeOptions>();
  const rateLimiter = withConcurrencyLimit(5);

  const needed = computed(() => {
    const lists = [...subscribers].map(({ namespaces = namespacesToFetch }) => namespaces);

    return [...new Set([...new Set(lists)].flatMap((list) => list.get()))];
  });

  // A namespace that comes or goes changes nothing while the whole cluster is watched.
  const parts = computed(() => store.getReadParts(needed.get()).toSorted(), {
    equals: comparer.structural,
  });

  const troubles = createStoreFailures(store, failures);

  const onLoadFailure = (error: unknown) => {
    troubles.add(error);

    for (const subscriber of subscribers) {
      subscriber.onLoadFailure?.(error);
    }
  };

  const onLoadSuccess = () => {
    troubles.forgetPassing();

    for (const subscriber of subscribers) {
      subscriber.onLoadSuccess?.();
    }
  };

  /** How often in a row the server did not know the kind. */
  let timesMissing = 0;
  let isLoginRefused = false;

  const getPauseAfterRefusal = (errors: readonly unknown[]) => {
    if (errors.some((error) => getErrorStatus(error) === 401)) {
      const pause = isLoginRefused ? pauseAfterRefusal : pauseAfterFirstRefusal;
      isLoginRefused = true;

      return pause;
    }

    timesMissing += 1;

    return timesMissing > mostQuickAttempts ? pauseAfterRefusal : pauseWhileKindIsMissing;
  };

  const getPause = (errors: readonly unknown[], attempt: number) => {
    if (errors.some(isRefusal)) {
      return getPauseAfterRefusal(errors);
    }

    return errors.every(isForbidden)
      ? pauseWhileForbidden
      : Math.min(nextWatchRetryDelay(attempt), longestPause);
  };

  /** What can't be loaded is tried again. A watch that is refused ends, so all has to begin anew then. */
  const loadThenWatch = async (abortController: AbortController, beginAnew: () => void) => {
    const { signal } = abortController;
    const beginAnewLater = once(async (error: unknown) => {
      await delay(getPause([error], 0), signal);

      if (!signal.aborted) {
        beginAnew();
      }
    });
    // What is loaded as a whole is watched as a whole, whatever comes meanwhile.
    let missing: readonly string[] = parts.get();
    store.followOnly(missing);
    let unwatched = 0;
    let failingSince: number | undefined;

    for (let attempt = 0; !signal.aborted; attempt += 1) {
      troubles.forgetRefusals();
      const failed: FailedLoadError[] = [];
      logInfo("Loading and then subscribing to store", { apiBase, clusterId });

      await store.loadAll({
        namespaces: missing,
        reqInit: { signal },
        rateLimiter,
        onLoadFailure: (error) => {
          failed.push(error);
          onLoadFailure(error);
        },
      });

      if (signal.aborted) {
        return;
      }

      const getFailures = (namespace: string) =>
        failed.filter((error) => error.namespace === "" || error.namespace === namespace);

      const [unloaded, loaded] = partition(missing, (each) => getFailures(each).length > 0);
      const watched = loaded.includes("") ? loaded : namespaceWatches.take(loaded, signal);
      unwatched += loaded.length - watched.length;
      troubles.setUnwatched(unwatched);

      if (watched.length > 0) {
        store.subscribe({
          namespaces: watched,
          abortController,
          onLoadFailure: (error) => {
            onLoadFailure(error);
            failingSince ??= Date.now();
            const isLasting = Date.now() - failingSince > longestPause / 2;

            if (isLasting || isRefusal(error) || isForbidden(error)) {
              void beginAnewLater(error);
            }
          },
          onLoadSuccess: () => {
            timesMissing = 0;
            isLoginRefused = false;
            failingSince = undefined;
            onLoadSuccess();
          },
        });
      }

      missing = unloaded.filter((each) => !getFailures(each).some(isForTooLargeAnswer));

      if (unloaded.length === 0) {
        troubles.forgetPassing();
      }

      if (missing.length === 0) {
        return;
      }

      await delay(getPause(failed, attempt), signal);
    }
  };

  /** What the user has lost the right to see. */
  const dropUnreadable = () => {
    const read = new Set(parts.get());
    const lost = new Set(read.has("") ? [] : needed.get().filter((name) => !read.has(name)));

    runInAction(() => {
      for (const [path, item] of lost.size > 0 ? store.itemsState : []) {
        if (lost.has(item.getNs() ?? "")) {
          store.itemsState.delete(path);
        }
      }
    });
  };

  const keep = (): Disposer => {
    let current = new AbortController();

    const begin = () => {
      current.abort();
      current = new AbortController();
      void loadThenWatch(current, begin);
    };

    const stop = reaction(
      () => ({
        isReady: clusterIsReady.get(),
        signal: reestablishSignal.get(),
        parts: parts.get(),
        mayBeListed: store.mayBeListed,
      }),
      ({ isReady }) => {
        if (isReady) {
          timesMissing = 0;
          dropUnreadable();
          begin();

          return;
        }

        current.abort();

        // Of a list that was on its way, users see the beginning.
        if (store.isLoaded || store.itemsState.size > 0) {
          troubles.add("The cluster is not connected");
        }
      },
      { equals: comparer.structural, fireImmediately: true },
    );

    // An add-on that comes back late is not to wait for the end of a long pause.
    const stopFollowingKind = reaction(
      () => isServed(store.api),
      (isBack) => {
        if (isBack && timesMissing > 0) {
          timesMissing = 0;
          begin();
        }
      },
    );

    return () => {
      stop();
      stopFollowingKind();
      current.abort();
      troubles.clear();
    };
  };

  let stopKeeping: Disposer = noop;
  let beingUseless = new AbortController();
  let stopFollowingCluster: Disposer | undefined;

  /** From the first subscriber on, until nobody has needed it for long. */
  const emptyOnceGone = () => {
    stopFollowingCluster ??= disposer(
      reaction(
        () => isDisconnected.get(),
        (isGone) => {
          if (isGone) {
            store.reset();
          }
        },
      ),
      // While nobody subscribes, no watch tells that an add-on has been removed with all its objects.
      reaction(
        () => isServed(store.api),
        (isThere) => {
          if (!isThere) {
            timesMissing += 1;
            store.reset();
          }
        },
      ),
    );
  };

  const emptyWhileUseless = async () => {
    beingUseless = new AbortController();
    const { signal } = beingUseless;
    await delay(longestUselessness, signal);

    if (!signal.aborted) {
      const isLarge = store.itemsState.size >= manyItems;
      store.reset();
      stopFollowingCluster?.();
      stopFollowingCluster = undefined;

      if (isLarge) {
        releaseMemory();
      }
    }
  };

  return (options: SubscribeOptions): Disposer => {
    const subscriber = { ...options };

    runInAction(() => subscribers.add(subscriber));

    if (subscribers.size === 1) {
      beingUseless.abort();
      emptyOnceGone();
      stopKeeping = keep();
    }

    return () => {
      if (runInAction(() => subscribers.delete(subscriber)) && subscribers.size === 0) {
        stopKeeping();
        void emptyWhileUseless();
      }
    };
  };
};

const isForbidden = (error: unknown) => getErrorStatus(error) === 403;

const isRefusal = (error: unknown) => [401, 404].includes(getErrorStatus(error) ?? 0);
