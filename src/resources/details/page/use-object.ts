import { observable } from "mobx";
import { useEffect, useRef, useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { parseKubeApi } from "#kube/api/paths.ts";
import { apiManagerInjectionToken, subscribeStoresInjectionToken } from "#kube/stores/contracts.ts";
import type { ShownKubeObject } from "../contracts.ts";

/** The store that holds an object. To be read in an observer. */
const useStoreOf = ({ clusterId, selfLink }: ShownKubeObject) =>
  useInject(apiManagerInjectionToken, { clusterId }).getStore(selfLink);

/** An object that is kept current elsewhere. */
export const useKnownObject = (shown: ShownKubeObject): KubeObject | undefined =>
  useStoreOf(shown)?.getByPath(shown.selfLink);

type FollowedObject = {
  /** As it was last heard of, also once it is gone. */
  readonly object: KubeObject | undefined;
  readonly isGone: boolean;
  /** Why there is no object. */
  readonly failure: unknown;
};

/** Keeps an object current for as long as the component is there. */
export const useObject = (shown: ShownKubeObject): FollowedObject => {
  const { clusterId, selfLink } = shown;
  const store = useStoreOf(shown);
  const subscribeStores = useInject(subscribeStoresInjectionToken, { clusterId });
  const [failure, setFailure] = useState<unknown>();
  const object = store?.getByPath(selfLink);
  const latest = useRef(object);
  latest.current = object ?? latest.current;

  useEffect(() => {
    const { namespace } = parseKubeApi(selfLink) ?? {};

    if (!store) {
      return;
    }

    // The list beside it does not wait for an object that only the details need.
    if (!store.getByPath(selfLink)) {
      store.loadFromPath(selfLink).catch(setFailure);
    }

    const unsubscribe = subscribeStores(
      [store],
      namespace ? { namespaces: observable.box([namespace], { deep: false }) } : {},
    );

    return () => void unsubscribe();
  }, [store, selfLink, subscribeStores]);

  return {
    object: latest.current,
    isGone: object === undefined && latest.current !== undefined,
    failure: store ? failure : new Error("The cluster does not serve objects of this kind."),
  };
};
