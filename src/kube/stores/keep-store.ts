import { once, partition } from "es-toolkit";
import { comparer, computed, type ObservableMap, reaction, runInAction } from "mobx";
import type { Log } from "#core/logging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { isErrorObject } from "#core/utilities/errors/errors.ts";
import { withConcurrencyLimit } from "#core/utilities/promises/concurrency.ts";
import { createObservableSet } from "#core/utilities/reactive/observable-set.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import { isObject, noop } from "#core/utilities/values/defined.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import type { KubeApi } from "#kube/api/kube-api.ts";
import { getErrorStatus } from "#kube/api/kube-status.ts";
import { isForTooLargeAnswer } from "#kube/api/read-answer.ts";
import { nextWatchRetryDelay } from "#kube/api/watch.ts";
import type { BaseKubeObjectStore, FailedLoadError } from "./base-store.ts";
import type { SubscribeOptions } from "./contracts.ts";

type Dependencies = {
  readonly clusterId: string;
  readonly clusterIsReady: Reactive<boolean>;
  /** Whether the cluster is known to serve the kind, as it was when it was last asked. Reactive. */
  readonly isServed: (api: KubeApi) => boolean;
  /** Whether the user has disconnected it, or not connected it yet. */
  readonly isDisconnected: Reactive<boolean>;
  /** Those that the user looks at. */
  readonly namespacesToFetch: Reactive<readonly string[]>;
  readonly isLoadingAll: (namespaces: readonly string[]) => boolean;
  /** Every change means that watches are to begin anew. */
  readonly reestablishSignal: Reactive<number>;
  /** What has gone wrong lately, in words, by the store. */
  readonly failures: ObservableMap<BaseKubeObjectStore, readonly string[]>;
  readonly delay: (milliseconds: number, signal: AbortSignal) => Promise<void>;
  readonly logInfo: Log;
};

/**
 * In milliseconds, after the server has refused the login or does not know the kind. Servers that start do so
 * for a moment. By then main has found out whether the login has expired, which ends all requests.
 */
const pauseAfterRefusal = 90_000;

/** In milliseconds, while a kind may be back soon, as that of an add-on that is installed anew. */
const pauseWhileKindIsMissing = 3_000;

/** After so many attempts, a kind that the server does not know is one that has gone. */
const mostQuickAttempts = 20;

/** In milliseconds, after which a store that nobody needs is emptied. A large cluster takes much memory. */
const longestUselessness = 5 * 60_000;

/** Each takes a watch, of which a window has some 2,000 for all that it shows of all clusters. */
const mostNamespaces = 100;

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
    isLoadingAll,
    reestablishSignal,
    failures,
    delay,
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
  const isWhole = () => !store.api.isNamespaced || isLoadingAll(needed.get());

  const getLimitation = () =>
    !isWhole() && needed.get().length > mostNamespaces
      ? [
          `Only ${mostNamespaces} of ${needed.get().length} namespaces are shown. Select those that you need.`,
        ]
      : [];

  const onLoadFailure = (error: unknown) => {
    const text = getLoadErrorMessage(error);

    runInAction(() => {
      const others = (failures.get(store) ?? []).filter((other) => other !== text);
      failures.set(store, [...others, text]);
    });

    for (const subscriber of subscribers) {
      subscriber.onLoadFailure?.(error);
    }
  };

  const forgetFailures = () => {
    runInAction(() => {
      const limitation = getLimitation();

      if (limitation.length > 0) {
        failures.set(store, limitation);
      } else {
        failures.delete(store);
      }
    });
  };

  const onLoadSuccess = () => {
    forgetFailures();

    for (const subscriber of subscribers) {
      subscriber.onLoadSuccess?.();
    }
  };

  /** How often in a row the server did not know the kind. */
  let timesMissing = 0;

  const getPauseAfterRefusal = (errors: readonly unknown[]) => {
    if (errors.some((error) => getErrorStatus(error) === 401)) {
      return pauseAfterRefusal;
    }

    timesMissing += 1;

    return timesMissing > mostQuickAttempts ? pauseAfterRefusal : pauseWhileKindIsMissing;
  };

  /** What can't be loaded is tried again. A watch that is refused ends, so all has to begin anew then. */
  const loadThenWatch = async (abortController: AbortController, beginAnew: () => void) => {
    const { signal } = abortController;
    const beginAnewLater = once(async (error: unknown) => {
      await delay(getPauseAfterRefusal([error]), signal);

      if (!signal.aborted) {
        beginAnew();
      }
    });
    // What is loaded as a whole is watched as a whole, whatever comes meanwhile.
    let missing = isWhole() ? [""] : needed.get().slice(0, mostNamespaces);

    for (let attempt = 0; !signal.aborted; attempt += 1) {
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

      if (loaded.length > 0) {
        store.subscribe({
          namespaces: loaded,
          abortController,
          onLoadFailure: (error) => {
            onLoadFailure(error);

            if (isRefusal(error)) {
              void beginAnewLater(error);
            }
          },
          onLoadSuccess: () => {
            timesMissing = 0;
            onLoadSuccess();
          },
        });
      }

      missing = unloaded.filter((each) => !getFailures(each).some(isForTooLargeAnswer));

      if (unloaded.length === 0) {
        forgetFailures();
      }

      if (missing.length === 0) {
        return;
      }

      await delay(
        failed.some(isRefusal) ? getPauseAfterRefusal(failed) : nextWatchRetryDelay(attempt),
        signal,
      );
    }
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
        namespaces: isWhole() || needed.get().toSorted(),
      }),
      ({ isReady }) => {
        if (isReady) {
          timesMissing = 0;
          begin();

          return;
        }

        current.abort();

        if (store.isLoaded) {
          runInAction(() => failures.set(store, ["The cluster is not connected"]));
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
      runInAction(() => failures.delete(store));
    };
  };

  let stopKeeping: Disposer = noop;
  let beingUseless = new AbortController();
  let stopFollowingCluster: Disposer | undefined;

  /** From the first subscriber on, until the store has been emptied. */
  const emptyWhenDisconnected = () => {
    stopFollowingCluster ??= reaction(
      () => isDisconnected.get(),
      (isGone) => {
        if (isGone) {
          store.reset();
        }
      },
    );
  };

  const emptyWhileUseless = async () => {
    beingUseless = new AbortController();
    const { signal } = beingUseless;
    await delay(longestUselessness, signal);

    if (!signal.aborted) {
      store.reset();
      stopFollowingCluster?.();
      stopFollowingCluster = undefined;
    }
  };

  return (options: SubscribeOptions): Disposer => {
    const subscriber = { ...options };

    runInAction(() => subscribers.add(subscriber));

    if (subscribers.size === 1) {
      beingUseless.abort();
      emptyWhenDisconnected();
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

const isRefusal = (error: unknown) => [401, 404].includes(getErrorStatus(error) ?? 0);

/** A watch tells of a refusal by the server's answer itself. */
const getLoadErrorMessage = (error: unknown): string =>
  isObject(error) && "statusText" in error && !isErrorObject(error)
    ? `status=${getErrorStatus(error)} ${error.statusText}`
    : formatUnknownError(error);
