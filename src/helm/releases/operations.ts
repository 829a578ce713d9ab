/*
 * Declares the operations on releases that either process can call, while their implementations
 * are in main. Most come in pairs: a shared function that takes the cluster id first, and an
 * injectable made per cluster that fills in this id and passes the rest on. Listing goes through a
 * request channel instead, and the description of a release has its own shared function with a
 * wrapper that reshapes the answer.
 */
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable, getKeyedSingletonLifecycle, provide } from "#core/container/injectable.ts";
import type { InjectionToken2 } from "#core/container/injection-token.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { getSharedFunction } from "#core/shared-functions/contracts.ts";
import {
  type HelmReleaseDetails,
  type HelmReleaseName,
  type ListedHelmRelease,
  listHelmReleasesChannel,
  requestDeleteHelmReleaseInjectionToken,
  requestDetailedHelmReleaseInjectionToken,
  requestHelmReleaseConfigurationInjectionToken,
  requestHelmReleaseHistoryInjectionToken,
  requestHelmReleaseRollbackInjectionToken,
  requestHelmReleaseUpdateInjectionToken,
  requestInstallHelmChartInjectionToken,
  requestListHelmReleasesInjectionToken,
  toHelmRelease,
} from "./contracts.ts";

// What both processes have of the work with releases. Main does it.

export const requestListHelmReleasesInjectable = provide(
  requestListHelmReleasesInjectionToken,
  (di) => {
    const requestFromChannel = di.inject(requestFromChannelInjectionToken);

    return (clusterId, namespace) =>
      requestFromChannel(listHelmReleasesChannel, { clusterId, namespace });
  },
);

/** `work` takes the cluster as well, and `ofCluster` is for who has one. */
const getOperation = <Parameters extends readonly unknown[], Answer>(
  id: string,
  injectionToken: InjectionToken2<
    (clusterId: string) => (...parameters: Parameters) => Promise<Answer>
  >,
) => {
  // The suffix keeps the two ids of a pair apart, and the shared function's id is derived from the
  // other: "request-helm-release-update" gives "request-helm-release-update-of-cluster". Changing
  // the id of an operation thus changes both.
  const work = getSharedFunction<(clusterId: string, ...parameters: Parameters) => Promise<Answer>>(
    `${id}-of-cluster`,
  );

  return getInjectableBunch({
    work,
    ofCluster: getInjectable({
      id,
      injectionToken,
      lifecycle: getKeyedSingletonLifecycle<string>(),
      // For the cluster "c1", a call with a name and a namespace becomes a call of the shared
      // function with "c1", the name and the namespace. That function is injected at the call, not
      // when the instance is made.
      instantiate:
        (di, clusterId: string) =>
        (...parameters: Parameters) =>
          di.inject(work)(clusterId, ...parameters),
    }),
  });
};

export const releaseValues = getOperation(
  "request-helm-release-configuration",
  requestHelmReleaseConfigurationInjectionToken,
);
export const releaseUpdate = getOperation(
  "request-helm-release-update",
  requestHelmReleaseUpdateInjectionToken,
);
export const releaseHistory = getOperation(
  "request-helm-release-history",
  requestHelmReleaseHistoryInjectionToken,
);
/**
 * Takes name, namespace and revision one after the other, whereas deletion and installation take a
 * single object. The parameter types follow from the token, so a change there reaches main's
 * implementation as well.
 */
export const releaseRollback = getOperation(
  "request-helm-release-rollback",
  requestHelmReleaseRollbackInjectionToken,
);
export const releaseDeletion = getOperation(
  "request-delete-helm-release",
  requestDeleteHelmReleaseInjectionToken,
);
export const chartInstallation = getOperation(
  "request-install-helm-chart",
  requestInstallHelmChartInjectionToken,
);

/**
 * Gives the release in its listed form, with the details beside it. Main fills this in from the
 * stored secret, without running helm.
 */
export const describeHelmReleaseInjectable =
  getSharedFunction<
    (
      clusterId: string,
      release: HelmReleaseName,
    ) => Promise<{ readonly release: ListedHelmRelease; readonly details: HelmReleaseDetails }>
  >("describe-helm-release");

export const requestDetailedHelmReleaseInjectable = getInjectable({
  id: "request-detailed-helm-release",
  injectionToken: requestDetailedHelmReleaseInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => async (name: HelmReleaseName) => {
    const { release, details } = await di.inject(describeHelmReleaseInjectable)(clusterId, name);

    // Callers get the release in the form that toHelmRelease makes of the listed one, while the
    // details pass through unchanged.
    return { release: toHelmRelease(release), details };
  },
});
