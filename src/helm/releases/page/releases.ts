import { uniq } from "es-toolkit";
import { computed, observable, runInAction } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle, make } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { getMessageChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import {
  areAllNamespacesToFetchInjectionToken,
  clusterTabLifecycle,
  namespacesToFetchInjectionToken,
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

/** Why releases of a cluster could not be listed the last time. */
export const failuresOfReleasesInjectable = getInjectable({
  id: "failures-of-helm-releases",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (_di, _clusterId: string) => observable.box<readonly string[]>([], { deep: false }),
});

/** Gives the releases of the namespaces that could be listed, and tells the user of the others. */
export const listReleasesInjectable = make("list-helm-releases", (di) => {
  const requestReleases = di.inject(requestListHelmReleasesInjectionToken);
  const logWarning = di.inject(logWarningInjectionToken);
  const showErrorNotification = di.inject(showErrorNotificationInjectionToken);

  return async (
    clusterId: string,
    namespaces: readonly (string | undefined)[],
  ): Promise<readonly ListedHelmRelease[]> => {
    const answers = await Promise.allSettled(
      namespaces.map((namespace) => requestReleases(clusterId, namespace)),
    );
    const failures = answers.flatMap((answer) =>
      answer.status === "rejected" ? [formatUnknownError(answer.reason)] : [],
    );

    runInAction(() => di.inject(failuresOfReleasesInjectable, clusterId).set(uniq(failures)));

    for (const failure of failures) {
      logWarning(`Failed to list helm releases: ${failure}`);
    }

    if (failures[0] !== undefined) {
      showErrorNotification(failures[0], { id: `helm releases of ${clusterId}` });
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
    let running: Promise<readonly HelmReleaseRecord[]> | undefined;
    let isAnotherWanted = false;

    const list = async (namespaces: readonly (string | undefined)[]) => {
      try {
        return (await listReleases(clusterId, namespaces)).map(toHelmRelease);
      } finally {
        running = undefined;

        if (isAnotherWanted) {
          isAnotherWanted = false;
          // Only once this answer is shown: with many releases the next one takes a while.
          setTimeout(releases.invalidate);
        }
      }
    };

    const releases = asyncComputed<readonly HelmReleaseRecord[]>({
      getValueFromObservedPromise: () => {
        signature.get();
        // Without a namespace, the releases of all are listed.
        const namespaces = areAllToFetch.get() ? [undefined] : namespacesToFetch.get();

        if (running) {
          isAnotherWanted = true;
        } else {
          running = list(namespaces);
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
  instantiate: async (di, { clusterId }) => {
    const releases = await di.inject(releasesInjectionToken, { clusterId });

    return computed(() => releases.value.get());
  },
});

export const followChangesOfReleasesInjectable = getMessageChannelListenerInjectable({
  id: "list-helm-releases-anew",
  channel: helmReleasesChangedChannel,
  getHandler: (di) => async (clusterId) => {
    const { invalidate } = await di.inject(releasesInjectionToken, { clusterId });
    invalidate();
  },
});
