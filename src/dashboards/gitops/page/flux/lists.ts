/*
 * Builds the lists for the kinds of Flux. Each goes through getFluxView, which puts the state of
 * an object first and its ready message last, with the columns of the kind between them. A column
 * is written as a title, a number and a function that gets the value from an object, or it comes
 * from a helper for references and times. Columns that several kinds have in common are declared
 * once and handed to each of them.
 */
import { upperFirst } from "es-toolkit";
import type { DeclaredKind } from "#kube/kinds/declare-kind.ts";
import { helmReleasesKindBunch, kustomizationsKindBunch } from "#kube/kinds/flux/deployers.ts";
import type { FluxObject } from "#kube/kinds/flux/flux-object.ts";
import {
  imagePoliciesKindBunch,
  imageRepositoriesKindBunch,
  imageUpdateAutomationsKindBunch,
} from "#kube/kinds/flux/images.ts";
import {
  alertsKindBunch,
  providersKindBunch,
  receiversKindBunch,
} from "#kube/kinds/flux/notifications.ts";
import {
  bucketsKindBunch,
  externalArtifactsKindBunch,
  type GitRepository,
  gitRepositoriesKindBunch,
  helmRepositoriesKindBunch,
  type OCIRepository,
  ociRepositoriesKindBunch,
} from "#kube/kinds/flux/sources.ts";
import { getReferenceColumn } from "#resources/lists/page/reference-links.tsx";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";
import { getTimeColumn, type KindColumn } from "#resources/lists/page/value-columns.tsx";
import { getKindView } from "#resources/registering/page/kind-view.ts";
import { getFluxState } from "./flux-state.ts";
import { getSourceReference } from "./references.ts";

/** The list of a kind, with how far Flux has come and what it says of that. */
const getFluxView = <Item extends FluxObject>(
  declared: DeclaredKind<Item>,
  columns: readonly KindColumn<Item>[],
  id?: string,
) =>
  getKindView(declared, {
    ...(id !== undefined && { id }),
    layout: { resizableColumnId: "message" },
    columns: [
      getStatusColumn((object: Item) => upperFirst(getFluxState(object)), { size: 110 }),
      ...columns,
      ["Message", 200, (object) => object.getReadyMessage()],
    ],
  });

/**
 * Shared by the kinds that refer to a source. getSourceReference fills in the namespace of the
 * object where the reference names none, so an object in "apps" that names just "repo" refers to
 * "repo" in "apps". An object without a source gives undefined.
 */
const sourceColumn = getReferenceColumn("Source", 120, getSourceReference);

export const kustomizationsBunch = getFluxView(kustomizationsKindBunch, [
  sourceColumn,
  ["Path", 130, (kustomization) => kustomization.getPath()],
  ["Revision", 130, (kustomization) => kustomization.getLastAppliedRevision()],
]);

/**
 * The chart falls back to the name of the source reference only where getChartName gives null or
 * undefined, and stays undefined where there is no source either. The other lists pass no id, and
 * getFluxView then leaves the key out of the options instead of setting it to undefined.
 */
export const helmReleasesBunch = getFluxView(
  helmReleasesKindBunch,
  [
    ["Chart", 120, (release) => release.getChartName() ?? release.getSourceRef()?.name],
    ["Version", 90, (release) => release.getDeployedChartVersion()],
    sourceColumn,
  ],
  // Those of Helm itself have a list as well.
  "flux-helm-releases",
);

/**
 * The union lets one array serve both kinds, so its functions may use only what GitRepository and
 * OCIRepository have in common. A column for just one of them needs an array of its own.
 */
const repositoryColumns: readonly KindColumn<GitRepository | OCIRepository>[] = [
  ["URL", 260, (repository) => repository.getUrl()],
  ["Reference", 110, (repository) => repository.getRefDisplay()],
  getTimeColumn("Fetched", (repository) => repository.getLastFetchedAt()),
];

export const gitRepositoriesBunch = getFluxView(gitRepositoriesKindBunch, repositoryColumns);
export const ociRepositoriesBunch = getFluxView(ociRepositoriesKindBunch, repositoryColumns);

export const helmRepositoriesBunch = getFluxView(helmRepositoriesKindBunch, [
  ["URL", 260, (repository) => repository.getUrl()],
  ["Type", 80, (repository) => repository.getType()],
  getTimeColumn("Fetched", (repository) => repository.getLastFetchedAt()),
]);

export const bucketsBunch = getFluxView(bucketsKindBunch, [
  ["Bucket", 150, (bucket) => bucket.getBucketName()],
  ["Endpoint", 180, (bucket) => bucket.getEndpoint()],
  ["Provider", 90, (bucket) => bucket.getProvider()],
  getTimeColumn("Fetched", (bucket) => bucket.getLastFetchedAt()),
]);

export const externalArtifactsBunch = getFluxView(externalArtifactsKindBunch, [
  sourceColumn,
  ["Revision", 180, (artifact) => artifact.getArtifactRevision()],
]);

export const imageRepositoriesBunch = getFluxView(imageRepositoriesKindBunch, [
  ["Image", 260, (repository) => repository.getImage()],
  ["Tags", 70, (repository) => repository.getTagCount()],
  getTimeColumn("Scanned", (repository) => repository.getLastScanTime()),
]);

/**
 * A policy without a reference to an image repository gives undefined for that cell instead of
 * throwing.
 */
export const imagePoliciesBunch = getFluxView(imagePoliciesKindBunch, [
  ["Image Repository", 140, (policy) => policy.getImageRepositoryRef()?.name],
  ["Policy", 130, (policy) => policy.getPolicyDescription()],
  ["Latest Image", 260, (policy) => policy.getLatestImage()],
]);

export const imageUpdateAutomationsBunch = getFluxView(imageUpdateAutomationsKindBunch, [
  sourceColumn,
  ["Path", 120, (automation) => automation.getUpdatePath()],
  getTimeColumn("Last Run", (automation) => automation.getLastRunTime()),
  getTimeColumn("Last Push", (automation) => automation.getLastPushTime()),
]);

/**
 * Each source becomes a text of its own, so two of them give an array such as "Kustomization/apps"
 * and "HelmRelease/web", not one joined text. No sources give an empty array.
 */
export const alertsBunch = getFluxView(alertsKindBunch, [
  ["Provider", 130, (alert) => alert.getProviderRefName()],
  ["Severity", 90, (alert) => alert.getEventSeverity()],
  ["Sources", 200, (alert) => alert.getEventSources().map(({ kind, name }) => `${kind}/${name}`)],
]);

export const providersBunch = getFluxView(providersKindBunch, [
  ["Type", 100, (provider) => provider.getType()],
  ["Channel", 150, (provider) => provider.getChannel()],
]);

/**
 * Resources are written like the sources of an alert, as one "kind/name" text each.
 */
export const receiversBunch = getFluxView(receiversKindBunch, [
  ["Type", 100, (receiver) => receiver.getType()],
  [
    "Resources",
    200,
    (receiver) => receiver.getResources().map(({ kind, name }) => `${kind}/${name}`),
  ],
]);
