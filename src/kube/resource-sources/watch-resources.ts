/*
 * Runs one subscription to a store for however many look at it. Observing loadable or resources
 * takes a hold, as does a call of start; the first hold subscribes and the last to go ends that.
 * State and items come from the store, and only the error of a failed load is kept here.
 */
import { computed, observable, runInAction } from "mobx";
import { loaded, loading, waitUntilLoaded } from "#core/utilities/reactive/loadable.ts";
import { whileObserved } from "#core/utilities/reactive/while-observed.ts";
import { result } from "#core/utilities/results/result.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import type { BaseKubeObjectStore } from "#kube/stores/base-store.ts";
import type { SubscribeOptions } from "#kube/stores/contracts.ts";
import type { WatchedResources } from "./contracts.ts";

/** Shows what is in a store of its own, which is kept current only while somebody looks. */
export const watchResources = <SomeObject extends KubeObject>(
  store: BaseKubeObjectStore<SomeObject>,
  subscribe: (options: SubscribeOptions) => Disposer,
): WatchedResources<SomeObject> => {
  const failure = observable.box<unknown>(undefined, { deep: false });
  let holds = 0;
  let stop: Disposer;

  const start = () => {
    // Makes a release count once. Of two holds, one that is released twice would otherwise bring
    // the count to 0 and stop what the other still needs.
    let isHeld = true;
    holds += 1;

    if (holds === 1) {
      stop = subscribe({
        onLoadFailure: (error) => runInAction(() => failure.set(error)),
      });
    }

    return () => {
      holds -= isHeld ? 1 : 0;

      if (isHeld && holds === 0) {
        stop();
      }

      isHeld = false;
    };
  };

  const loadable: WatchedResources<SomeObject>["loadable"] = computed(() => {
    // Comes first, so items that were loaded stay visible when a later load fails.
    if (store.isLoaded) {
      return loaded(result.ok(store.items));
    }

    return store.failedLoading ? loaded(result.error(failure.get())) : loading();
  });

  whileObserved(loadable, start);

  return {
    start,
    resources: whileObserved(
      computed(() => store.items),
      start,
    ),
    loadable,
    whenListed: async () => unwrapResult(await waitUntilLoaded(loadable)),
  };
};
