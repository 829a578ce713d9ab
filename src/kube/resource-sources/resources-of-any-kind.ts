/*
 * Reads, watches and patches objects of kinds known only by their kind and API version, by looking
 * up in the cluster's discovery where they are served. A lookup gives the resource, from which a
 * class is made for the same sources that known kinds use. `resourcesOfAnyKind` holds the watched
 * lists, and a single object is picked out of such a list instead of being requested by itself.
 * Patching shares the lookup but goes straight to the API.
 */
import { computed, observable, runInAction } from "mobx";
import { getInjectable2, provide } from "#core/container/injectable.ts";
import {
  derivedSubscribable,
  getSubscribableInjectableBunch,
} from "#core/subscribables/contracts.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { expectDefined, noop } from "#core/utilities/values/defined.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import { createKubeObjectClass } from "#kube/api/create-kube-object-class.ts";
import { createKubeApiURL, parseApiVersion, toPatchHeader } from "#kube/api/paths.ts";
import { withPreconditions } from "#kube/api/preconditions.ts";
import { clusterIsGlobalWatchEnabledInjectionToken } from "#kube/clusters/contracts.ts";
import {
  type ApiResource,
  createApiLink,
  lookupApiResourceInjectionToken,
} from "#kube/discovery/contracts.ts";
import { apiKubePatchInjectionToken } from "#kube/internal-proxy/contracts.ts";
import {
  type KubeResource,
  kubeResourceInjectionToken,
  kubeResourceKindIsServedInjectionToken,
  kubeResourcesInjectionToken,
  patchKubeResourceInjectionToken,
} from "#kube/kind-registry/contracts.ts";
import { createSelfLinkForCustomResourceInjectionToken } from "#kube/kind-registry/lookups/contracts.ts";
import { allNamespacesInjectionToken } from "#kube/namespaces/contracts.ts";
import type { WatchedResources } from "./contracts.ts";
import { createResourceSourceInjectable } from "./sources.ts";

/**
 * The empty reference gives a link without name or namespace, which is the base path that the
 * class needs.
 */
const toClass = (resource: ApiResource) =>
  createKubeObjectClass({
    kind: resource.kind,
    namespaced: resource.isNamespaced,
    apiBase: createApiLink(resource, {}),
  });

export const lookupOrFailInjectable = getInjectable2({
  id: "lookup-api-resource-or-fail",
  consumptions: [lookupApiResourceInjectionToken],
  instantiate: (di) => {
    const getLookup = di.inject(lookupApiResourceInjectionToken);

    return (clusterId: string) => async (kind: string, apiVersion: string) => {
      const wanted = { kind, ...parseApiVersion(apiVersion) };

      // Reading and patching cannot go on without the resource, so a kind that is not served is an
      // error here, while `servingOfKinds` takes the same outcome as an answer.
      return expectDefined(
        unwrapResult(await getLookup(clusterId)(wanted)),
        `The cluster does not serve ${kind} in version ${apiVersion}`,
      );
    };
  },
});

export const resourcesOfAnyKind = getSubscribableInjectableBunch<
  readonly KubeResource[],
  [kind: string, apiVersion: string, clusterId: string, namespace: string]
>()({
  id: "kube-resources",
  source: {
    consumptions: [allNamespacesInjectionToken, clusterIsGlobalWatchEnabledInjectionToken],
    instantiate: (di) => {
      const getLookup = di.inject(lookupOrFailInjectable);
      const getAllNamespaces = di.inject(allNamespacesInjectionToken);
      const getMayWatchAll = di.inject(clusterIsGlobalWatchEnabledInjectionToken);
      const getCreateSource = di.inject(createResourceSourceInjectable);

      return () => (kind, apiVersion, clusterId, namespace) => ({
        derive: () => {
          // Kept shallow, since MobX would otherwise turn the plain object into an observable copy
          // of itself.
          const source = observable.box<WatchedResources | undefined>(undefined, { deep: false });
          let hasStopped = false;
          let stop: Disposer = noop;

          const start = async () => {
            const resource = await getLookup(clusterId)(kind, apiVersion);

            // Whoever asked may have gone during the lookup, when `stop` still did nothing.
            // Starting now would leave a watch that nobody ends.
            if (hasStopped) {
              return;
            }

            // The namespaces are computed, so a change in permissions or in the known namespaces
            // reaches the running source. For a namespaced kind without a given namespace, a user
            // who may not watch all and knows `shop` and `bank` gets `["shop", "bank"]`, while one
            // who may gets the empty list.
            const watched = getCreateSource(clusterId)({
              KubeClass: toClass(resource),
              namespaces: computed(() => {
                if (namespace) {
                  return [namespace];
                }

                // None stand for the whole cluster, which not everybody may ask for.
                return resource.isNamespaced && !getMayWatchAll(clusterId).get()
                  ? getAllNamespaces(clusterId).get()
                  : [];
              }),
            });

            // Set before the wait for the listing, so that stopping during that wait already ends
            // the watch.
            stop = watched.start();
            runInAction(() => source.set(watched));
            await watched.whenListed();
          };

          // The value is an empty list until the source is there, so `ready` is what tells "none"
          // from "not yet". It settles after the first listing, and rejects when the lookup or
          // that listing fails.
          return {
            value: computed(() => source.get()?.resources.get() ?? []),
            ready: start(),
            stop: () => {
              hasStopped = true;
              stop();
            },
          };
        },
      });
    },
  },
});

/**
 * Custom resources are served under `/apis`, never under the `/api` of the core group, so the
 * prefix is fixed. The plural name is what stands in the path, not the kind.
 */
export const createSelfLinkForCustomResourceInjectable = provide(
  createSelfLinkForCustomResourceInjectionToken,
  () =>
    ({ pluralResourceName, ...resource }) =>
      createKubeApiURL({ ...resource, apiPrefix: "/apis", resource: pluralResourceName }),
);

export const kubeResourcesInjectable = getInjectable2({
  id: "kube-resources",
  injectionToken: kubeResourcesInjectionToken,
  instantiate: (di) => () => {
    const getResources = di.inject(resourcesOfAnyKind.subscribable);

    return (kind, apiVersion, clusterId, namespace = "") =>
      getResources(kind, apiVersion, clusterId, namespace);
  },
});

export const kubeResourceInjectable = getInjectable2({
  id: "kube-resource",
  injectionToken: kubeResourceInjectionToken,
  instantiate: (di) => () => {
    const getResources = di.inject(resourcesOfAnyKind.subscribable);

    // Shares the watched list with those who ask for all objects of that namespace, and gives
    // undefined while no object has the name. Without a namespace the first match counts, so a
    // name found in both `shop` and `bank` gives whichever comes first.
    return (kind, apiVersion, clusterId, { name, namespace = "" }) =>
      derivedSubscribable(getResources(kind, apiVersion, clusterId, namespace), (resources) =>
        resources.find(({ metadata }) => metadata.name === name),
      );
  },
});

export const servingOfKinds = getSubscribableInjectableBunch<
  boolean,
  [kind: string, apiVersion: string, clusterId: string]
>()({
  id: "kube-resource-kind-is-served",
  load: {
    consumptions: [lookupApiResourceInjectionToken],
    instantiate: (di) => {
      const getLookup = di.inject(lookupApiResourceInjectionToken);

      return () => async (kind, apiVersion, clusterId) => {
        const wanted = { kind, ...parseApiVersion(apiVersion) };

        // Only a lookup that succeeds and finds nothing means false. A failed one is left to
        // `unwrapResult`, so that an unreachable cluster does not pass for one without the kind.
        return unwrapResult(await getLookup(clusterId)(wanted)) !== undefined;
      };
    },
  },
});

export const kubeResourceKindIsServedInjectable = getInjectable2({
  id: "kube-resource-kind-is-served",
  injectionToken: kubeResourceKindIsServedInjectionToken,
  instantiate: (di) => () => di.inject(servingOfKinds.subscribable),
});

export const patchKubeResourceInjectable = getInjectable2({
  id: "patch-kube-resource",
  injectionToken: patchKubeResourceInjectionToken,
  consumptions: [apiKubePatchInjectionToken],
  instantiate: (di) => () => {
    const getLookup = di.inject(lookupOrFailInjectable);
    const getPatch = di.inject(apiKubePatchInjectionToken);

    return async (kind, apiVersion, clusterId, reference, patch, options = {}) => {
      const { uid, name, namespace } = reference;
      const { subresource, resourceVersion } = options;
      const resource = await getLookup(clusterId)(kind, apiVersion);

      // Only the lookup tells whether a namespace is needed, so this comes after it, yet before
      // anything is sent. A ClusterRole passes with its name alone, a Pod does not.
      if (!name || (resource.isNamespaced && !namespace)) {
        throw new Error(`A ${kind} is named by its name and its namespace`);
      }

      // A subresource is appended to the object's link, as in `…/status`. The uid and resource
      // version go along as preconditions, so that the patch is meant for that very object and
      // state. The header has to match the type of patch, because the API server reads from it how
      // to apply the data.
      const patched = await getPatch(clusterId)({
        path: `${createApiLink(resource, reference)}${subresource ? `/${subresource}` : ""}`,
        data: withPreconditions(patch.type, patch.value, { uid, resourceVersion }),
        init: { headers: { "content-type": toPatchHeader(patch.type) } },
      });

      return unwrapResult(patched) as KubeResource;
    };
  },
});
