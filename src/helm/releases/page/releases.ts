/*
 * Lists the Helm releases of a cluster and keeps track of how complete that list is. A change of
 * the release secrets, of the namespaces to fetch or a message from the channel starts a listing,
 * which asks for the whole cluster first where that is wanted and otherwise for each namespace.
 * The outcome goes to two boxes kept per cluster, the failures and the namespaces asked for, from
 * which a tab tells whether its list is ready or failed. At most one listing runs at a time for an
 * instance of the releases, and changes during it are gathered into one more.
 */
import { computed, observable, runInAction } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle, make } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { getMessageChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { shownClusterInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import {
  clusterAllowedNamespacesInjectionToken,
  clusterKnownResourcesInjectionToken,
  clusterResourcesToShowInjectionToken,
} from "#kube/clusters/contracts.ts";
import {
  areAllNamespacesToFetchInjectionToken,
  type ClusterTab,
  clusterTabLifecycle,
  namespacesToFetchInjectionToken,
  selectedNamespacesForFilteringInjectionToken,
  selectReadableNamespaces,
} from "#kube/namespaces/contracts.ts";
import {
  type HelmReleaseRecord,
  helmReleasesChangedChannel,
  helmReleasesInjectionToken,
  helmReleasesLifecycle,
  type ListedHelmRelease,
  releasesInjectionToken,
  requestListHelmReleasesInjectionToken,
  toHelmRelease,
} from "../contracts.ts";
import { helmReleaseSecretsSignatureInjectable } from "./release-secrets.ts";

/** Where helm keeps its releases. */
const secrets = "/api/secrets";

/** Why releases of a cluster could not be listed the last time. */
export const failuresOfReleasesInjectable = getInjectable({
  id: "failures-of-helm-releases",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // The box is not deep, so MobX notices only a new array. Code that changes the failures has to
  // set a whole list and not push to the old one.
  instantiate: (_di, _clusterId: string) => observable.box<readonly string[]>([], { deep: false }),
});

/** The namespaces that were asked for their releases the last time. */
export const askedNamespacesInjectable = getInjectable({
  id: "namespaces-asked-for-helm-releases",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // Undefined means that no listing has ended yet. An empty array means that one has ended though
  // no namespace was wanted, and the check below treats the two differently.
  instantiate: (_di, _clusterId: string) =>
    observable.box<readonly string[] | undefined>(undefined, { deep: false }),
});

/** Whether all releases are there that a tab shows. */
export const areReleasesOfTabListedInjectable = getInjectable({
  id: "are-helm-releases-of-tab-listed",
  lifecycle: clusterTabLifecycle,
  instantiate: async (di, tab: ClusterTab) => {
    const asked = di.inject(askedNamespacesInjectable, tab.clusterId);
    const selected = await di.inject(selectedNamespacesForFilteringInjectionToken, tab);

    return computed(() => {
      // A set made from undefined is empty, so this line needs no check of its own.
      const names = new Set(asked.get());

      // The comparison with undefined is needed because every() is true for an empty selection,
      // which would call the tab ready before the first answer. After asking for "shop" and
      // "bank", a selection of "shop" is ready, while "shop" and "late" is not.
      return asked.get() !== undefined && selected.get().every((name) => names.has(name));
    });
  },
});

/** Gives the releases of the namespaces that could be listed, and tells the user of the others. */
export const listReleasesInjectable = make("list-helm-releases", (di) => {
  const requestReleases = di.inject(requestListHelmReleasesInjectionToken);
  const logWarning = di.inject(logWarningInjectionToken);
  const showErrorNotification = di.inject(showErrorNotificationInjectionToken);

  /** Gives nothing where the user may see only some of the namespaces. */
  const listWholeCluster = async (clusterId: string) => {
    // The failure is only logged, since being refused here is normal for a user with limited
    // rights and the listing by namespace follows.
    try {
      return await requestReleases(clusterId, undefined);
    } catch (error) {
      logWarning(`Failed to list the helm releases of cluster "${clusterId}" as a whole`, error);

      return undefined;
    }
  };

  return async (
    clusterId: string,
    namespaces: readonly string[],
    isWholeCluster: boolean,
  ): Promise<readonly ListedHelmRelease[]> => {
    // Stays false without a request where only some namespaces are wanted.
    const ofCluster = isWholeCluster && (await listWholeCluster(clusterId));

    // An empty array is truthy, so a cluster that answers with no releases ends here. Only false
    // or undefined leads on to the single namespaces.
    if (ofCluster) {
      // Takes away the failures of an earlier listing, or the list would go on counting as failed.
      runInAction(() => di.inject(failuresOfReleasesInjectable, clusterId).set([]));

      return ofCluster;
    }

    // Where the cluster serves secrets but they are not among the resources to show, each
    // namespace would give the same refusal. One request then yields one error instead of, say,
    // fifty. If secrets are not known to be served, all namespaces are asked.
    const served = di.inject(clusterKnownResourcesInjectionToken, clusterId);
    const visible = di.inject(clusterResourcesToShowInjectionToken, clusterId);
    // Who may see secrets nowhere is told so by the first.
    const asked =
      served.has(secrets) && !visible.has(secrets) ? namespaces.slice(0, 1) : namespaces;
    // Waits for all answers whether they succeed or not, so that one refused namespace does not
    // cost the releases of the others.
    const answers = await Promise.allSettled(
      asked.map((namespace) => requestReleases(clusterId, namespace)),
    );
    const reasons = answers.flatMap((answer) =>
      answer.status === "rejected" ? [formatUnknownError(answer.reason)] : [],
    );
    const { name } = di.inject(shownClusterInjectionToken, clusterId);
    // With two of three namespaces refused, the text says " in 2 of 3 namespaces" and then gives
    // only the first reason. A single failure gets no count.
    const where = reasons.length > 1 ? ` in ${reasons.length} of ${asked.length} namespaces` : "";
    const failures = reasons
      .slice(0, 1)
      .map((reason) => `The Helm releases of ${name.get()} could not be listed${where}: ${reason}`);

    // Runs without failures too: the empty list then clears what an earlier listing left.
    runInAction(() => di.inject(failuresOfReleasesInjectable, clusterId).set(failures));

    // There is at most one entry, as the reasons were cut to the first, so a listing shows at most
    // one notification. Its id depends on the cluster alone.
    for (const failure of failures) {
      logWarning(failure);
      showErrorNotification(failure, { id: `helm releases of ${clusterId}`, clusterId });
    }

    return answers.flatMap((answer) => (answer.status === "fulfilled" ? answer.value : []));
  };
});

export const releasesInjectable = getInjectable({
  id: "releases",
  injectionToken: releasesInjectionToken,
  lifecycle: helmReleasesLifecycle,
  instantiate: async (di, { clusterId }) => {
    const listReleases = di.inject(listReleasesInjectable);
    const signature = await di.inject(helmReleaseSecretsSignatureInjectable, clusterId);
    const areAllToFetch = await di.inject(areAllNamespacesToFetchInjectionToken, clusterId);
    const namespacesToFetch = await di.inject(namespacesToFetchInjectionToken, clusterId);
    const allowedNamespaces = di.inject(clusterAllowedNamespacesInjectionToken, clusterId);
    const asked = di.inject(askedNamespacesInjectable, clusterId);
    // The listing under way, shared by whoever asks meanwhile. The flag beside it remembers that
    // something changed after the listing began.
    let running: Promise<readonly HelmReleaseRecord[]> | undefined;
    let isAnotherWanted = false;

    const list = async (wanted: readonly string[], isWholeCluster: boolean) => {
      // Only a listing of the whole cluster is narrowed to the readable namespaces, for use when
      // the cluster cannot be listed at once. Otherwise the wanted ones are asked for as they are.
      const namespaces = isWholeCluster
        ? selectReadableNamespaces(wanted, allowedNamespaces.get())
        : wanted;

      try {
        const listed = await listReleases(clusterId, namespaces, isWholeCluster);
        // Records the wanted namespaces and not the narrowed ones, so a tab that has selected an
        // unreadable namespace does not wait for it forever. If the listing throws, the previous
        // record stays.
        runInAction(() => asked.set(wanted));

        return listed.map(toHelmRelease);
      } finally {
        // Has to be cleared before the next evaluation, which would otherwise be handed this
        // finished promise instead of starting a new listing. It stands in the finally block so
        // that a failed listing does not block later ones.
        running = undefined;

        if (isAnotherWanted) {
          isAnotherWanted = false;
          // Only once this answer is shown: with many releases the next one takes a while.
          setTimeout(releases.invalidate);
        }
      }
    };

    const releases = asyncComputed<readonly HelmReleaseRecord[]>({
      // All three are read before the branch, so that they are followed even when a listing is
      // already running. The signature's value is not used: reading it is what makes a change of
      // the secrets count.
      getValueFromObservedPromise: () => {
        signature.get();
        const areAll = areAllToFetch.get();
        const namespaces = namespacesToFetch.get();

        if (running) {
          // A flag and not a counter: five changes during one listing lead to a single further
          // one, which reads the newest namespaces.
          isAnotherWanted = true;
        } else {
          running = list(namespaces, areAll);
        }

        return running;
      },
      valueWhenPending: [],
      betweenUpdates: "show-latest-value",
    });

    return releases;
  },
});

export const helmReleasesInjectable = getInjectable({
  id: "helm-releases",
  injectionToken: helmReleasesInjectionToken,
  lifecycle: clusterTabLifecycle,
  // Each tab gets all releases of its cluster. Narrowing them to the selected namespaces is left
  // to the namespace filter of the list.
  instantiate: async (di, { clusterId }) => {
    const releases = await di.inject(releasesInjectionToken, { clusterId });

    return computed(() => releases.value.get());
  },
});

export const followChangesOfReleasesInjectable = getMessageChannelListenerInjectable({
  id: "list-helm-releases-anew",
  channel: helmReleasesChangedChannel,
  // Covers changes that are announced by a message, in addition to those seen through the
  // signature.
  getHandler: (di) => async (clusterId) => {
    const { invalidate } = await di.inject(releasesInjectionToken, { clusterId });
    invalidate();
  },
});
