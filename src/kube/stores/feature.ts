/*
 * Joins the modules that load, watch and share out the stores of clusters into one feature,
 * together with the features they depend on.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { computedInjectManySettledFeature } from "#core/container/reactive/computed-inject-many-settled.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import { kubeUtilitiesFeature } from "#kube/discovery/feature.ts";
import { internalProxyFeature } from "#kube/internal-proxy/feature.ts";
import * as allNamespaces from "./all-namespaces.ts";
import * as apiManagers from "./api-managers.ts";
import * as eventsUpdaterCleanup from "./events-updater-cleanup.ts";
import * as namespaceWatches from "./namespace-watches.ts";
import * as storeDependencies from "./store-dependencies.ts";
import * as subscribing from "./subscribing.ts";

/** Keeps the stores of clusters loaded and current while somebody needs them. */
export const kubeObjectStoreFeature = getFeature({
  id: "kube-object-store-feature",
  // The modules are handed over whole, as namespace imports. An injectable exported from one of
  // them needs no entry of its own here, whereas a new module has to be both imported and listed.
  register: (di) =>
    registerInjectablesFromModules(di, [
      allNamespaces,
      eventsUpdaterCleanup,
      namespaceWatches,
      storeDependencies,
      subscribing,
      apiManagers,
    ]),
  dependencies: [
    internalProxyFeature,
    kubeUtilitiesFeature,
    clusterCommonFeature,
    computedInjectManySettledFeature,
  ],
});
