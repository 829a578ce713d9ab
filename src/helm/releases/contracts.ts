import { isEqual, isPlainObject } from "es-toolkit";
import type { IComputedValue } from "mobx";
import { getKeyedSingletonLifecycleForObject } from "#core/container/injectable.ts";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getMessageChannel, getRequestChannel } from "#core/messaging/contracts.ts";
import { yaml } from "#core/utilities/parsers/yaml.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";

// What helm has installed in a cluster

/** A release as it crosses from main. */
export type ListedHelmRelease = {
  readonly name: string;
  readonly namespace: string;
  readonly revision: number;
  readonly updated: string;
  /** "deployed", "failed", "pending-upgrade" */
  readonly status: string;
  /** "nginx-15.0.0" */
  readonly chart: string;
  readonly chartName: string;
  readonly chartVersion: string;
  readonly appVersion: string;
};

export type HelmReleaseRecord = ListedHelmRelease & {
  readonly getId: () => string;
  readonly getName: () => string;
  readonly getNs: () => string;
  /** The name of the chart. */
  readonly getChart: () => string;
  /** The version of the chart. */
  readonly getVersion: () => string;
  readonly getRevision: () => number;
  readonly getStatus: () => string;
};

export const toHelmRelease = (release: ListedHelmRelease): HelmReleaseRecord => ({
  ...release,
  getId: () => `${release.namespace}/${release.name}`,
  getName: () => release.name,
  getNs: () => release.namespace,
  getChart: () => release.chartName,
  getVersion: () => release.chartVersion,
  getRevision: () => release.revision,
  getStatus: () => release.status,
});

export type HelmReleaseName = { readonly name: string; readonly namespace: string };

// What main does with releases. All of it rejects when helm fails.

export const listHelmReleasesChannel = getRequestChannel<
  { readonly clusterId: string; readonly namespace?: string | undefined },
  readonly ListedHelmRelease[]
>("list-helm-releases");

/** Without a namespace, those of all. */
export const requestListHelmReleasesInjectionToken = getServiceInjectionToken<
  (clusterId: string, namespace?: string) => Promise<readonly ListedHelmRelease[]>
>("request-list-helm-releases");

export type ResourceOfRelease = {
  readonly apiVersion: string;
  readonly kind: string;
  readonly metadata?: { readonly name?: string; readonly namespace?: string } | undefined;
};

export type HelmReleaseDetails = {
  readonly info: { readonly notes?: string | undefined };
  readonly resources: readonly ResourceOfRelease[];
};

export const requestDetailedHelmReleaseInjectionToken = getInjectionToken2<
  (clusterId: string) => (release: HelmReleaseName) => Promise<{
    readonly release: HelmReleaseRecord;
    readonly details: HelmReleaseDetails;
  }>
>({ id: "request-detailed-helm-release", cardinality: "one" })();

/** Gives the values as YAML: all of them, or only those that the user has given. */
export const requestHelmReleaseConfigurationInjectionToken = getInjectionToken2<
  (clusterId: string) => (name: string, namespace: string, all: boolean) => Promise<string>
>({ id: "request-helm-release-configuration", cardinality: "one" })();

type Values = Readonly<Record<string, unknown>>;

const getChangedValues = (from: Values, to: Values, own: Values): Values => {
  const changed: Record<string, unknown> = { ...own };

  for (const key of new Set([...Object.keys(from), ...Object.keys(to)])) {
    const before = from[key];
    const after = to[key];

    if (!(key in to)) {
      // Helm leaves a value of the chart out when it is given as null.
      if (key in own) {
        delete changed[key];
      } else {
        changed[key] = null;
      }
    } else if (isPlainObject(before) && isPlainObject(after)) {
      const ownBelow = own[key];
      const below = getChangedValues(before, after, isPlainObject(ownBelow) ? ownBelow : {});

      if (Object.keys(below).length > 0 || key in own) {
        changed[key] = below;
      }
    } else if (!isEqual(before, after)) {
      changed[key] = after;
    }
  }

  return changed;
};

/**
 * The values that a user gives by changing all values of a chart: what he has given before (`own`), and what he has
 * changed. Defaults that were sent as well would be frozen: later versions of the chart could not change them.
 */
export const toUserSuppliedValues = (from: string, to: string, own = ""): string => {
  const [before, after, given] = [from, to, own].map((text) => {
    const parsed = yaml.parse(text);

    return parsed.isOk ? (parsed.value ?? {}) : undefined;
  });

  if (!isPlainObject(before) || !isPlainObject(after) || !isPlainObject(given)) {
    return to;
  }

  const changed = getChangedValues(before, after, given);

  return Object.keys(changed).length > 0 ? unwrapResult(yaml.stringify(changed)) : "";
};

/** Told when others have changed the values that the user saves. */
export const valuesAreOvertaken =
  "Others have changed the same values meanwhile. Yours stay in the text: compare them with the current ones, and save again to replace those.";

/** What to tell of a revision that others have made while helm was making the user's. */
export const getReplacedRevision = (before: number, after: number): string | undefined =>
  after > before + 1
    ? `Others have changed the release at the same time. Your revision ${after} has replaced theirs, ${after - 1}, to which you can roll back.`
    : undefined;

export type HelmReleaseUpdate = { readonly values: string } & (
  | {
      readonly chart: string;
      readonly repo: string;
      readonly version: string;
      readonly localChartPath?: undefined;
    }
  | { readonly localChartPath: string }
);

export const requestHelmReleaseUpdateInjectionToken = getInjectionToken2<
  (clusterId: string) => (name: string, namespace: string, data: HelmReleaseUpdate) => Promise<void>
>({ id: "request-helm-release-update", cardinality: "one" })();

export type HelmReleaseRevision = {
  readonly revision: number;
  readonly chart: string;
  readonly app_version: string;
  readonly updated: string;
  readonly status: string;
  readonly description: string;
};

export const requestHelmReleaseHistoryInjectionToken = getInjectionToken2<
  (
    clusterId: string,
  ) => (name: string, namespace: string) => Promise<readonly HelmReleaseRevision[]>
>({ id: "request-helm-release-history", cardinality: "one" })();

export const requestHelmReleaseRollbackInjectionToken = getInjectionToken2<
  (clusterId: string) => (name: string, namespace: string, revision: number) => Promise<void>
>({ id: "request-helm-release-rollback", cardinality: "one" })();

export const requestDeleteHelmReleaseInjectionToken = getInjectionToken2<
  (clusterId: string) => (release: HelmReleaseName) => Promise<void>
>({ id: "request-delete-helm-release", cardinality: "one" })();

type HelmChartInstallation = HelmReleaseName & {
  /** Without a name, helm makes one up. */
  readonly chart: string;
  readonly repo: string;
  readonly version: string;
  readonly values: string;
};

/** A new release, with what its chart tells the user. */
export type InstalledHelmRelease = HelmReleaseName & { readonly notes: string };

export const requestInstallHelmChartInjectionToken = getInjectionToken2<
  (clusterId: string) => (installation: HelmChartInstallation) => Promise<InstalledHelmRelease>
>({ id: "request-install-helm-chart", cardinality: "one" })();

/** Carries the id of a cluster where helm has changed a release for a window. */
export const helmReleasesChangedChannel = getMessageChannel<string>("helm-releases-changed");

// What windows know of releases

export const helmReleasesLifecycle = getKeyedSingletonLifecycleForObject<{
  readonly clusterId: string;
}>()("clusterId")();

/** Listed anew whenever helm changes something, here or elsewhere. */
export const releasesInjectionToken = getInjectionToken2<
  (cluster: { readonly clusterId: string }) => Promise<{
    readonly value: IComputedValue<readonly HelmReleaseRecord[]>;
    readonly pending: IComputedValue<boolean>;
    readonly invalidate: () => void;
  }>
>({ id: "releases", cardinality: "one" })();

/** None until they have been listed for the first time. */
export const helmReleasesInjectionToken = getInjectionToken2<
  (tab: ClusterTab) => Promise<IComputedValue<readonly HelmReleaseRecord[]>>
>({ id: "helm-releases", cardinality: "one" })();

export type SelectedHelmRelease = HelmReleaseName & { readonly clusterId: string };

/** The release that is shown beside the list of a tab. */
export const helmReleaseDetailsStateInjectionToken = getInjectionToken2<
  (tabId: string) => IComputedValue<SelectedHelmRelease | undefined>
>({ id: "selected-helm-release", cardinality: "one" })();

export const showHelmReleaseDetailsPanelInjectionToken = getInjectionToken2<
  (tabId: string) => (release: SelectedHelmRelease) => Promise<void>
>({ id: "show-helm-release-details-panel", cardinality: "one" })();

export const hideHelmReleaseDetailsPanelInjectionToken = getInjectionToken2<
  (tabId: string) => () => Promise<void>
>({ id: "hide-helm-release-details-panel", cardinality: "one" })();

/** Shows the list of a cluster's releases, and gives the id of its tab. */
export const showHelmReleasesTabInjectionToken = getInjectionToken2<
  (clusterId: string) => () => Promise<string>
>({ id: "show-helm-releases-tab", cardinality: "one" })();

/** Shows a release wherever the user is: the releases of its cluster, and its details beside them. */
export const showHelmReleaseInjectionToken =
  getServiceInjectionToken<(release: SelectedHelmRelease) => Promise<void>>("show-helm-release");

/** Lets the user upgrade a release of a cluster, in its dock. */
export const showUpgradeChartTabInjectionToken = getInjectionToken2<
  (
    clusterId: string,
  ) => (release: {
    readonly releaseName: string;
    readonly releaseNamespace: string;
  }) => Promise<void>
>({ id: "show-upgrade-chart-tab", cardinality: "one" })();

export type ReleaseToRollBack = {
  readonly clusterId: string;
  readonly release: HelmReleaseRecord;
};

/** Lets the user choose the revision of a release to go back to. */
export const openHelmReleaseRollbackDialogInjectionToken = getServiceInjectionToken<
  (release: ReleaseToRollBack) => void
>("open-helm-release-dialog");
