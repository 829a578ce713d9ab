/*
 * Declares the lists and the details of the kinds of sources. Lists go through getFluxView, and
 * details through getFluxDetails, for four of the kinds by way of getSourceDetails. External
 * artifacts are put together separately, as they refer to a source themselves, but they share the
 * artifact rows and the section on use with the others.
 */
import type { DeclaredKind } from "#kube/kinds/declare-kind.ts";
import {
  bucketsKindBunch,
  externalArtifactsKindBunch,
  type FluxSource,
  type GitRepository,
  gitRepositoriesKindBunch,
  helmRepositoriesKindBunch,
  type OCIRepository,
  ociRepositoriesKindBunch,
} from "#kube/kinds/flux/sources.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { toAge, toReference } from "#resources/details/page/values.tsx";
import { getTimeColumn, type KindColumn } from "#resources/lists/page/value-columns.tsx";
import { FluxSourceDetails, FluxSourceUsedBy } from "./detail-sections.tsx";
import { getFluxDetails, getFluxView, sourceColumn } from "./kind-views.tsx";
import { getSourceReference } from "./references.ts";

/**
 * Typed for both kinds, as the Git and the OCI list take this same array: a function here may call
 * only methods that both classes have.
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

/**
 * "as const" keeps each row a pair of title and function. Without it, TypeScript would widen the
 * rows to arrays that mix texts and functions.
 */
const artifactRows = [
  ["Revision", ({ object }: DetailsProps<FluxSource>) => object.getArtifactRevision()],
  ["Fetched", ({ object }: DetailsProps<FluxSource>) => toAge(object.getLastFetchedAt())],
] as const;

/**
 * One object for all details of sources, with order number 20 against the 10 of the "Source"
 * section.
 */
const usedBy = { title: "Used By", orderNumber: 20, Component: FluxSourceUsedBy };

/**
 * Needs only the class of the kind, not its store, hence the Pick.
 */
const getSourceDetails = <Item extends FluxSource>(
  declared: Pick<DeclaredKind<Item>, "kindClass">,
) =>
  getFluxDetails(declared, {
    rows: artifactRows,
    sections: [{ title: "Source", orderNumber: 10, Component: FluxSourceDetails }, usedBy],
  });

export const gitRepositoryDetails = getSourceDetails(gitRepositoriesKindBunch);
export const ociRepositoryDetails = getSourceDetails(ociRepositoriesKindBunch);
export const helmRepositoryDetails = getSourceDetails(helmRepositoriesKindBunch);
export const bucketDetails = getSourceDetails(bucketsKindBunch);

/**
 * "Made From" stands before the shared rows. An artifact without a source reference hands
 * toReference an empty object, so that it need not deal with undefined.
 */
export const externalArtifactDetails = getFluxDetails(externalArtifactsKindBunch, {
  rows: [
    ["Made From", ({ object, ...tab }) => toReference(getSourceReference(object) ?? {}, tab)],
    ...artifactRows,
  ],
  sections: [usedBy],
});
