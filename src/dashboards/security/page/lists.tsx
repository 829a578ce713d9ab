/*
 * Declares the pages of the security center: images, critical vulnerabilities, audited resources
 * and roles. Each goes through getSecurityPage, which joins a list, a page component and the
 * toolbar items into one bunch for registration. The table ID that the list yields ties them
 * together, and the namespace filters use it too. Cells that show findings draw from the same
 * counts in three ways: as a component, as plain text and as a number to sort by.
 */
import { uniq } from "es-toolkit";
import type { ComponentType } from "react";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable } from "#core/container/injectable.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import type { DeclaredKind } from "#kube/kinds/declare-kind.ts";
import { type ClusterTab, clusterTabLifecycle } from "#kube/namespaces/contracts.ts";
import { ClusterPage } from "#resources/lists/page/cluster-page.tsx";
import { ageColumn, nameColumn, namespaceColumn } from "#resources/lists/page/common-columns.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { KubeObjectListLayoutV2 } from "#resources/lists/page/kube-object-list-layout.tsx";
import type { ListColumn } from "#resources/lists/page/list-columns.ts";
import type { SortByState } from "#resources/lists/page/list-tokens.ts";
import { getNamespaceFilterBunch } from "#resources/lists/page/namespace-filter.ts";
import { getTimeColumn, type KindColumn } from "#resources/lists/page/value-columns.tsx";
import { getExportToolbarItemBunch } from "#resources/lists/toolbar/page/export-button.tsx";
import { getItemCountToolbarItemBunch } from "#resources/lists/toolbar/page/item-count.tsx";
import { getNamespaceSelectToolbarItemBunch } from "#resources/lists/toolbar/page/namespace-item.tsx";
import { getKubeObjectSearchToolbarItemBunch } from "#resources/lists/toolbar/page/search-item.tsx";
import { getSubscriptionErrorsToolbarItemBunch } from "#resources/lists/toolbar/page/subscription-errors-item.tsx";
import {
  type KubernetesResourcePageProps,
  kubernetesResourceComponentInjectionToken,
} from "#resources/tabs/contracts.ts";
import type { TableKind } from "#ui/components/table/contracts.ts";
import {
  combinedRolesTableKind,
  configurationAuditsTableKind,
  latestCriticalVulnerabilitiesTableKind,
  ociImagesTableKind,
} from "../contracts.ts";
import { type ExposedSecretState, OciImage, type VulnerabilityState } from "../oci-image.ts";
import { Overview } from "../overview.ts";
import { noFindings, type SeverityCounts } from "../severities.ts";
import {
  configAuditStoreInjectionToken,
  ociImageStoreInjectionToken,
  overviewStoreInjectionToken,
  roleStoreInjectionToken,
} from "../stores.ts";
import { ConfigAudit, RbacAssessment, type TrivyResourceKubeObject } from "../trivy-resources.ts";
import { ChartsOfImages } from "./charts.tsx";
import { OperatorInstallNotice } from "./operator-notice.tsx";
import { Findings, getScanStatus } from "./scan-status.tsx";
import { SeverityBadge, SeveritySummary } from "./severities.tsx";

type Options<Item extends KubeObject> = DeclaredKind<Item> & {
  readonly id: string;
  /**
   * Used for the list, for the page's token and for the page itself, which must agree for the page
   * to be found.
   */
  readonly path: string;
  readonly columns: readonly KindColumn<Item>[];
  /**
   * Names the column by its ID, so renaming a column means changing this as well.
   */
  readonly defaultSorting: SortByState;
  /** Stands above the list. */
  readonly Top?: ComponentType<ClusterTab>;
};

/** Declares a page of the security center, whose objects nobody can add or remove. */
const getSecurityPage = <Item extends KubeObject>({
  kindClass,
  storeInjectionToken,
  path,
  Top,
  ...options
}: Options<Item>) => {
  const list = getKindList<Item>(
    { kindClass, storeInjectionToken },
    { ...options, path, hasAllColumns: true, isMadeByCluster: true },
  );
  // The layout and all toolbar items below take this ID. One with another ID would belong to
  // another table.
  const tableId = list.kind;

  // Defined once per declaration, not within a render. A new function on each render would be a
  // new component to React, which would then mount the page afresh.
  const Page = (tab: KubernetesResourcePageProps) => (
    <ClusterPage {...tab} resource={path}>
      <OperatorInstallNotice clusterId={tab.clusterId} />
      {Top && <Top {...tab} />}
      <KubeObjectListLayoutV2 tableId={tableId} param={tab} isSelectable={false} />
    </ClusterPage>
  );

  return getInjectableBunch({
    ...list,
    page: getInjectable({
      id: `page-of-${options.id}`,
      injectionToken: kubernetesResourceComponentInjectionToken.for(path),
      // What is injected is the component itself, not an element made from it.
      instantiate: () => Page,
    }),
    namespaces: getNamespaceSelectToolbarItemBunch({ tableId }),
    search: getKubeObjectSearchToolbarItemBunch({ tableId }),
    count: getItemCountToolbarItemBunch({ tableId }),
    export: getExportToolbarItemBunch({ tableId }),
    errors: getSubscriptionErrorsToolbarItemBunch({ tableId }),
  });
};

/** One number for all counts, by which one critical finding outweighs any number of lesser ones. */
const toWeight = ({ CRITICAL, HIGH, MEDIUM, LOW, UNKNOWN }: SeverityCounts): number =>
  [CRITICAL, HIGH, MEDIUM, LOW, UNKNOWN].reduce(
    (weight, count) => weight * 1_000 + Math.min(count, 999),
    0,
  );

/**
 * Zero counts are dropped and the rest keep the order of the object's keys: 2 critical, 0 high and
 * 5 low give "2 critical, 5 low". If all are zero, the joined text is empty and becomes "None".
 */
const formatCounts = (counts: SeverityCounts): string =>
  Object.entries(counts)
    .filter(([, count]) => count > 0)
    .map(([severity, count]) => `${count} ${severity.toLowerCase()}`)
    .join(", ") || "None";

const getFindingsColumn = (
  id: string,
  header: string,
  things: string,
  getState: (image: OciImage) => VulnerabilityState | ExposedSecretState,
): ListColumn<OciImage> => ({
  id,
  header,
  size: 200,
  content: (image) => <Findings state={getState(image)} of={things} />,
  // Counts mean something only after a scan. Before that the text names the status, so that zeros
  // are not taken for a result.
  rawContent: (image) => {
    const { status, counts } = getState(image);

    return status === "scanned" ? formatCounts(counts) : getScanStatus(status);
  },
  // For 2 high, 5 medium and 1 unknown the weight is 2,005,000,001. One critical finding gives
  // 1,000,000,000,000, more than 999 of each lesser severity together. Counts are capped at 999 so
  // that none spills into the next severity, and the largest weight still fits a number exactly.
  // An unscanned image gets -1, below the 0 of a scanned one without findings.
  sortingCallback: (image) => {
    const { status, counts } = getState(image);

    return status === "scanned" ? toWeight(counts) : -1;
  },
});

export const ociImagesBunch = getSecurityPage<OciImage>({
  id: ociImagesTableKind,
  kindClass: OciImage,
  path: "/security-center/images",
  storeInjectionToken: ociImageStoreInjectionToken,
  defaultSorting: { sortBy: "vulnerabilities", orderBy: "desc" },
  columns: [
    { ...nameColumn, size: 300 } as ListColumn<OciImage>,
    ["Tag", 110, (image) => image.metadata.tag],
    getFindingsColumn("vulnerabilities", "Vulnerabilities", "vulnerabilities", (image) =>
      image.vulnerabilities.get(),
    ),
    getFindingsColumn("exposed-secrets", "Exposed Secrets", "secrets", (image) =>
      image.exposedSecrets.get(),
    ),
    ["Pods", 60, (image) => image.getPods().length],
    ["Namespaces", 160, (image) => image.getNamespaces()],
    ["Platforms", 120, (image) => image.metadata.platforms],
    getTimeColumn("Scanned", (image) => image.vulnerabilities.get().scanDate),
  ],
});
/**
 * The filter below needs the ID of the very table that it filters.
 */
export const ociImagesTableId = ociImagesBunch.kind;

/** Images and faults belong to all namespaces that have them. */
const getNamespacesFilter = <Item extends Pick<OciImage, "getNamespaces">>(
  id: string,
  tableId: TableKind<Item>,
) =>
  getNamespaceFilterBunch<Item, ClusterTab>({
    id,
    tableId,
    lifecycle: clusterTabLifecycle,
    // Asks for nothing but this method, so images and overviews both fit although they share no
    // other type.
    getNamespaces: (item) => item.getNamespaces(),
  });

/**
 * An image counts for the namespaces of its pods, as its own getNs gives undefined.
 */
export const namespacesOfImagesFilter = getNamespacesFilter(
  "namespaces-of-images-filter",
  ociImagesTableId,
);

/**
 * The faults that touch the most images come first. Several records of one fault often repeat a
 * package or a fixed version, so uniq keeps each text once. An empty fixed version reads "No fix
 * yet".
 */
export const securityOverviewBunch = getSecurityPage<Overview>({
  id: latestCriticalVulnerabilitiesTableKind,
  kindClass: Overview,
  path: "/security-center/overview",
  storeInjectionToken: overviewStoreInjectionToken,
  defaultSorting: { sortBy: "images", orderBy: "desc" },
  Top: ChartsOfImages,
  columns: [
    { ...nameColumn, header: "Vulnerability", size: 160 } as ListColumn<Overview>,
    ["Title", 280, (overview) => overview.getTitle()],
    [
      "Package",
      140,
      (overview) => uniq(overview.getVulnerabilities().map(({ resource }) => resource)),
    ],
    [
      "Fixed In",
      120,
      (overview) =>
        uniq(overview.getVulnerabilities().map(({ fixedVersion }) => fixedVersion || "No fix yet")),
    ],
    ["Images", 70, (overview) => overview.getImages().length],
    ["Namespaces", 160, (overview) => overview.getNamespaces()],
    getTimeColumn("Scanned", (overview) => overview.getScanDate()),
  ],
});
export const securityOverviewTableId = securityOverviewBunch.kind;

/**
 * A fault counts for the namespaces of all its images together, so it can match through any one of
 * them.
 */
export const namespacesOfFaultsFilter = getNamespacesFilter(
  "namespaces-of-faults-filter",
  securityOverviewTableId,
);

/**
 * Shared by the pages of resources and roles, whose items have the same kind of report.
 */
const auditColumns: readonly KindColumn<TrivyResourceKubeObject>[] = [
  {
    id: "severity",
    header: "Severity",
    size: 110,
    // An item without vulnerabilities shows a dash instead of a badge.
    content: (item) =>
      item.hasVulnerabilities() ? <SeverityBadge severity={item.highestSeverity.get()} /> : "-",
    rawContent: (item) => item.highestSeverity.get(),
  },
  {
    id: "failed-checks",
    header: "Failed Checks",
    size: 170,
    // The summary is missing while there is no report. The counts are then noFindings, which gives
    // the text "None" and the weight 0 in the two functions below.
    content: (item) => (
      <SeveritySummary counts={item.report.get()?.summary ?? noFindings} of="failed checks" />
    ),
    rawContent: (item) => formatCounts(item.report.get()?.summary ?? noFindings),
    sortingCallback: (item) => toWeight(item.report.get()?.summary ?? noFindings),
  },
  ageColumn,
];

/**
 * The kind is that of the first owner, the object that the report belongs to. Without owner
 * references it is undefined.
 */
const kindColumn: KindColumn<TrivyResourceKubeObject> = [
  "Kind",
  130,
  (item) => item.getOwnerRefs()[0]?.kind,
];

/**
 * Items with the heaviest failed checks come first, by the weight in the shared columns. The
 * sorting refers to the ID "failed-checks" there.
 */
export const configAuditsBunch = getSecurityPage<TrivyResourceKubeObject>({
  id: configurationAuditsTableKind,
  kindClass: ConfigAudit,
  path: "/security-center/resources",
  storeInjectionToken: configAuditStoreInjectionToken,
  defaultSorting: { sortBy: "failed-checks", orderBy: "desc" },
  columns: [{ ...nameColumn, size: 280 }, kindColumn, namespaceColumn, ...auditColumns],
});
export const configAuditsTableId = configAuditsBunch.kind;

/**
 * Differs from the page of resources in its kind, path and store. The columns are the same, so a
 * change to the shared ones shows on both pages.
 */
export const combinedRolesBunch = getSecurityPage<TrivyResourceKubeObject>({
  id: combinedRolesTableKind,
  kindClass: RbacAssessment,
  path: "/security-center/roles",
  storeInjectionToken: roleStoreInjectionToken,
  defaultSorting: { sortBy: "failed-checks", orderBy: "desc" },
  columns: [{ ...nameColumn, size: 280 }, kindColumn, namespaceColumn, ...auditColumns],
});
export const combinedRolesTableId = combinedRolesBunch.kind;
