/*
 * Works out what a cluster serves, which namespaces the user gets and which kinds he may list in
 * them, and puts the results into shared observables. A refresh first asks for the served kinds,
 * the namespaces and the rights in the whole cluster, then reviews the namespaces in batches and
 * publishes after each batch. The map of reviewed namespaces outlives a refresh, so that later
 * ones renew the oldest answers bit by bit. If the cluster forbids listing its namespaces, the one
 * from the kubeconfig has to do.
 */
import { isEqual, partition, uniqBy } from "es-toolkit";
import { runInAction } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { messageChannelSenderForInjectionToken } from "#core/messaging/contracts.ts";
import { withConcurrencyLimit } from "#core/utilities/promises/concurrency.ts";
import { replaceObservableSet } from "#core/utilities/reactive/observable-set.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { isString } from "#core/utilities/values/guards.ts";
import { readLimitedText } from "#kube/api/read-answer.ts";
import {
  clusterAllowedNamespacesInjectionToken,
  clusterInjectionToken,
  clusterIsAdminInjectionToken,
  clusterIsGlobalWatchEnabledInjectionToken,
  clusterKnownResourcesInjectionToken,
  clusterListNamespaceForbiddenChannel,
  clusterResourcesToShowInjectionToken,
} from "#kube/clusters/contracts.ts";
import { clusterAccessibleNamespacesPreferencesInjectionToken } from "#kube/clusters/preferences/contracts.ts";
import { type ApiResource, discoverApiResourcesInjectionToken } from "#kube/discovery/contracts.ts";
import { fetchFromClusterInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { loadValidatedConfigFromFileInjectionToken } from "#kube/kubeconfigs/contracts.ts";
import { createAccessReviews } from "./access-reviews.ts";
import { fetchJsonInjectable } from "./fetch-json.ts";

type NamespaceList = {
  /**
   * Null counts as no namespaces, since Go writes a nil slice as null in JSON.
   */
  readonly items: readonly { readonly metadata: { readonly name: string } }[] | null;
};

/** So many namespaces are asked about at once, and at each refresh. */
const namespacesAtOnce = 20;

/** In milliseconds. Clusters that can't tell their rules are asked about each kind, and the rest can wait. */
const longestReview = 10_000;

/** "/api/pods", "/apis/apps/deployments" */
const toApiString = ({ servedIn, resource }: ApiResource) =>
  servedIn.includes("/") ? `/apis/${servedIn.split("/")[0]}/${resource}` : `/api/${resource}`;

/** The namespace that the user's kubeconfig names for a cluster, or "default", as kubectl has it. */
export const findOwnNamespaceInjectable = getInjectable({
  id: "find-own-namespace",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const cluster = di.inject(clusterInjectionToken, clusterId);
    const loadConfig = di.inject(loadValidatedConfigFromFileInjectionToken);

    return async (signal: AbortSignal): Promise<string> => {
      // Read at each call, so that another path or context of the cluster counts from the next
      // call on.
      const { kubeConfigPath = "", contextName = "" } = cluster.get() ?? {};
      const config = unwrapResult(await loadConfig(kubeConfigPath, contextName, { signal }));
      const { namespace } = config.context.context;

      return isString(namespace) && namespace ? namespace : "default";
    };
  },
});

/** The namespaces that the user may have access to: named by him, listed by the cluster, or his own. */
export const findNamespacesInjectable = getInjectable({
  id: "find-namespaces",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const fetchFromCluster = di.inject(fetchFromClusterInjectionToken, clusterId);
    const known = di.inject(clusterAllowedNamespacesInjectionToken, clusterId);
    const findOwnNamespace = di.inject(findOwnNamespaceInjectable, clusterId);
    const chosen = di.inject(clusterAccessibleNamespacesPreferencesInjectionToken, clusterId);
    const tellThatListIsForbidden = di.inject(messageChannelSenderForInjectionToken)(
      clusterListNamespaceForbiddenChannel,
    );

    return async (signal: AbortSignal): Promise<readonly string[]> => {
      // A choice by the user spares the request, even where the cluster would list more. The copy
      // keeps later changes of the set out of this answer.
      if (chosen.size > 0) {
        return [...chosen];
      }

      const path = "/api/v1/namespaces";
      const answer = await fetchFromCluster(path, { signal });

      if (answer.ok) {
        const { items } = JSON.parse(await readLimitedText(answer, { path })) as NamespaceList;

        return (items ?? []).map(({ metadata }) => metadata.name);
      }

      // Only 403 says that the user may not list namespaces. Other failures, such as 500, tell
      // nothing about his rights, so they end the refresh instead of shrinking the list to a
      // single namespace.
      if (answer.status !== 403) {
        throw new Error(`The cluster answered with ${answer.status} when asked for its namespaces`);
      }

      // Told only while no namespaces have been published. Later refreshes meet the same 403 and
      // would tell it again each time.
      if (!known.get()) {
        tellThatListIsForbidden(clusterId);
      }

      return [await findOwnNamespace(signal)];
    };
  },
});

/** Finds out what a cluster serves, and what of it the user may see. Rejects when that fails. */
export const refreshAccessibilityInjectable = getInjectable({
  id: "refresh-cluster-accessibility",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const fetchJson = di.inject(fetchJsonInjectable, clusterId);
    const discover = di.inject(discoverApiResourcesInjectionToken, clusterId);
    const findNamespaces = di.inject(findNamespacesInjectable, clusterId);
    const findOwnNamespace = di.inject(findOwnNamespaceInjectable, clusterId);
    const chosen = di.inject(clusterAccessibleNamespacesPreferencesInjectionToken, clusterId);
    const allowedNamespaces = di.inject(clusterAllowedNamespacesInjectionToken, clusterId);
    const knownResources = di.inject(clusterKnownResourcesInjectionToken, clusterId);
    const resourcesToShow = di.inject(clusterResourcesToShowInjectionToken, clusterId);
    const isAdmin = di.inject(clusterIsAdminInjectionToken, clusterId);
    const isGlobalWatchEnabled = di.inject(clusterIsGlobalWatchEnabledInjectionToken, clusterId);

    /** What may be listed in each namespace, the one first that was asked about the longest time ago. */
    const listable = new Map<string, ReadonlySet<string>>();

    // The version is no part of the text by which duplicates are found: "apps/v1" and
    // "apps/v1beta1" both give "/apis/apps/deployments", and the first one found stays.
    const findServed = async () => {
      const all = unwrapResult(await discover({ isFresh: true }));

      // Most kinds are served in several versions.
      return uniqBy(
        all.filter(({ subResource }) => !subResource),
        toApiString,
      );
    };

    return async (signal: AbortSignal): Promise<void> => {
      const { isAllowed, selectListable } = createAccessReviews(fetchJson, signal);
      const everything = { group: "*", resource: "*" };
      // Decides two things: how many requests run at once, and whether the remembered reviews are
      // dropped below.
      const isFirst = !allowedNamespaces.get();
      // Each at the same time takes a connection of its own, and nobody waits for what he sees already.
      const inTurn = withConcurrencyLimit(isFirst ? Number.POSITIVE_INFINITY : 1);
      const ask = inTurn(isAllowed);

      // The own namespace comes from the kubeconfig and not from the cluster, so it needs no turn.
      // If one of these rejects, the refresh ends before anything is published.
      const [served, namespaces, ownNamespace, mayDoAll, mayListAll, mayWatchAll] =
        await Promise.all([
          inTurn(findServed)(),
          inTurn(findNamespaces)(signal),
          findOwnNamespace(signal),
          ask({ verb: "*", ...everything }),
          ask({ verb: "list", ...everything }),
          ask({ verb: "watch", ...everything }),
        ]);

      // Another user may have connected since.
      if (isFirst) {
        listable.clear();
      }

      // Looks at the map at the time of the call, so a namespace stops being new as soon as its
      // review is stored.
      const isNew = (namespace: string) => !listable.has(namespace);

      const askAboutNext = async () => {
        // A Map lists its keys in the order of insertion, here from the oldest review to the
        // newest. Namespaces that are no longer found are passed over.
        const known = [...listable.keys()].filter((namespace) => namespaces.includes(namespace));
        // New namespaces go before known ones, and the own one before both. Of 50 new ones, the
        // own among them, the first batch reviews the own and 19 others, the second the own again
        // and 19 more, and the third the own, the last 11 and the 8 with the oldest reviews.
        const [own, others] = partition(
          [...namespaces.filter(isNew), ...known],
          (namespace) => namespace === ownNamespace,
        );

        await Promise.all(
          [...own, ...others].slice(0, namespacesAtOnce).map(async (namespace) => {
            const found = await selectListable(served, namespace);
            // Setting a key that exists would leave it at its old place. Deleting it first moves
            // it to the end of the queue. Both happen after the answer has come, so the earlier
            // review holds until then, and also if the request fails.
            listable.delete(namespace);
            listable.set(namespace, new Set(found.map(toApiString)));
          }),
        );
      };

      // Kinds outside of namespaces don't count here, as they say nothing about access to this
      // one.
      const isReadable = (namespace: string) =>
        served.some((each) => each.isNamespaced && listable.get(namespace)?.has(toApiString(each)));

      const publish = () => {
        // After an abort, late answers must not overwrite the observables.
        signal.throwIfAborted();
        // The list is narrowed only when every namespace has been reviewed, and not when the user
        // chose them or may list everything. If 3 of 50 are readable, all 50 are published after
        // the first two batches, and just the 3 after the third. If none is readable, all stay
        // rather than an empty list.
        const isUnknown = mayListAll || chosen.size > 0 || namespaces.some(isNew);
        const readable = isUnknown ? [] : namespaces.filter(isReadable);
        const allowed = readable.length > 0 ? readable : namespaces;
        // One namespace that lets the user list a kind is enough for the kind to be shown.
        const visible = new Set(
          namespaces.flatMap((namespace) => [...(listable.get(namespace) ?? [])]),
        );
        const known = served.map(toApiString);

        // In one action, so that observers don't see new namespaces together with old resources.
        runInAction(() => {
          if (!isEqual(allowedNamespaces.get(), allowed)) {
            allowedNamespaces.set(allowed);
          }

          replaceObservableSet(
            resourcesToShow,
            mayListAll ? known : known.filter((name) => visible.has(name)),
          );
          replaceObservableSet(knownResources, known);
          isAdmin.set(mayDoAll);
          isGlobalWatchEnabled.set(mayWatchAll);
        });
      };

      // Looked at only between batches: one that has begun runs to its end, even past this time.
      const end = Date.now() + longestReview;

      // The body runs at least once, so that a refresh without new namespaces still renews the
      // oldest reviews. Namespaces left over when the time is up are still new at the next
      // refresh, and come first there.
      do {
        if (!mayListAll) {
          await askAboutNext();
        }

        publish();
      } while (!mayListAll && namespaces.some(isNew) && Date.now() < end);
    };
  },
});
