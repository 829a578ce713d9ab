/*
 * Declares the list columns, the detail rows and the resource table for the applications of Argo
 * CD. List and details read the same getters of an application, but the details add links,
 * formatted sources and the outcome of the last operation. The resource table links to objects
 * only if the application deploys to the cluster it lives in, as the link is made for the tab of
 * that cluster.
 */
import {
  type Application,
  applicationsKindBunch,
  type ManagedResource,
} from "#kube/kinds/argo/argo-cd.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import {
  type DetailItemColumn,
  DetailItemTable,
} from "#resources/details/page/detail-item-table.tsx";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toAge, toLines, toLink } from "#resources/details/page/values.tsx";
import { getStatusColumn, StatusText } from "#resources/lists/page/status-text.tsx";
import { getKindView } from "#resources/registering/page/kind-view.ts";
import { NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";
import { formatDestination, formatSource, isOwnCluster } from "./source-and-destination.ts";
import { argoApiVersion, toStatus } from "./values.tsx";

/**
 * An application that has no sync or health status yet shows "Unknown". Sources and revisions have
 * one entry per source in the same order, so they can be matched; a source without a target
 * revision shows "HEAD".
 */
export const argoApplicationsBunch = getKindView(applicationsKindBunch, {
  // Those that are made of workloads have a list as well.
  id: "argo-applications",
  columns: [
    getStatusColumn((application: Application) => application.getSyncStatus() ?? "Unknown", {
      id: "sync",
      header: "Sync",
      size: 95,
    }),
    getStatusColumn((application: Application) => application.getHealthStatus() ?? "Unknown", {
      id: "health",
      header: "Health",
      size: 100,
    }),
    ["Project", 100, (application) => application.getProject()],
    ["Destination", 160, (application) => formatDestination(application.getDestination())],
    ["Source", 240, (application) => application.getSources().map(({ repoURL }) => repoURL)],
    [
      "Revision",
      100,
      (application) =>
        application.getSources().map(({ targetRevision = "HEAD" }) => targetRevision),
    ],
  ],
});

/**
 * The columns are built per application, because the name needs the tab for its link and has to
 * know where the objects are. For another cluster it stays plain text, since a link would search
 * this cluster.
 */
const getResourceColumns = (
  tab: ClusterTab,
  isInThisCluster: boolean,
): readonly DetailItemColumn<ManagedResource>[] => [
  { id: "kind", header: "Kind", size: 130, renderValue: ({ kind }) => kind },
  {
    id: "name",
    header: "Name",
    // Sorting needs the plain name, because the cell may hold a link instead of text.
    getSortValue: ({ name }) => name,
    // An empty namespace, as cluster-wide objects may have, is turned into undefined for the link.
    renderValue: ({ apiVersion, kind, name, namespace }) =>
      isInThisCluster ? toLink(apiVersion, kind, name, tab, namespace || undefined) : name,
  },
  { id: "namespace", header: "Namespace", size: 120, renderValue: ({ namespace }) => namespace },
  {
    id: "sync",
    header: "Sync",
    size: 100,
    // Sorts by the raw status, as the cell shows what `toStatus` makes of it. The health column
    // does the same.
    getSortValue: ({ syncStatus }) => syncStatus,
    renderValue: ({ syncStatus }) => toStatus(syncStatus),
  },
  {
    id: "health",
    header: "Health",
    size: 100,
    getSortValue: ({ healthStatus }) => healthStatus,
    renderValue: ({ healthStatus }) => toStatus(healthStatus),
  },
];

/** The objects that an application has. */
const ManagedResources = ({ object, ...tab }: DetailsProps<Application>) => {
  // Objects of different kinds or namespaces may share a name, so the row id joins all four parts,
  // such as "v1/ConfigMap/shop/web". A missing namespace leaves an empty part:
  // "v1/Namespace//shop".
  const resources = object.getManagedResources();

  return resources.length === 0 ? (
    <NoItemsDetailItem>No resources</NoItemsDetailItem>
  ) : (
    <DetailItemTable
      items={resources}
      columns={getResourceColumns(tab, isOwnCluster(object.getDestination()))}
      getRowId={({ apiVersion, kind, namespace, name }) =>
        [apiVersion, kind, namespace, name].join("/")
      }
      primaryColumnId="name"
    />
  );
};

/**
 * The history takes the last ten entries, last one first: of twelve, it shows the twelfth down to
 * the third. `toReversed` copies, so the application's own list keeps its order. An entry without
 * a single `revision` shows its `revisions`, joined by commas.
 */
export const applicationDetails = getKindDetails(applicationsKindBunch, {
  firstRows: [
    ["Sync", ({ object }) => toStatus(object.getSyncStatus())],
    ["Health", ({ object }) => toStatus(object.getHealthStatus())],
    ["Message", ({ object }) => object.getHealthMessage()],
    [
      "Conditions",
      ({ object }) =>
        toLines(object.getConditions().map(({ type, message }) => `${type}: ${message}`)),
    ],
    [
      "Last Operation",
      ({ object }) => {
        // The empty object stands in for an application without any operation. There is no phase
        // then, and the row gets no content.
        const { phase, message } = object.getOperationState() ?? {};

        return (
          phase && (
            <>
              <StatusText status={phase} />
              {message && ` — ${message}`}
            </>
          )
        );
      },
    ],
  ],
  rows: [
    [
      "Project",
      ({ object, ...tab }) =>
        toLink(argoApiVersion, "AppProject", object.getProject(), tab, object.getNs()),
    ],
    ["Sources", ({ object }) => toLines(object.getSources().map(formatSource))],
    ["Destination", ({ object }) => formatDestination(object.getDestination())],
    ["Revision", ({ object }) => toLines(object.getRevisions())],
    [
      "Sync Policy",
      ({ object }) => {
        // Automation counts as on unless `enabled` is exactly false, so leaving it out means on.
        // `{ prune: true }` gives "Automated" and "prune", while `{ enabled: false, prune: true }`
        // gives "Manual".
        const { automated } = object.getSyncPolicy() ?? {};

        return automated && automated.enabled !== false
          ? [
              "Automated",
              ...(automated.prune ? ["prune"] : []),
              ...(automated.selfHeal ? ["self-heal"] : []),
            ]
          : "Manual";
      },
    ],
    ["Images", ({ object }) => toLines(object.getSummaryImages())],
    ["Compared", ({ object }) => toAge(object.getReconciledAt())],
    [
      "History",
      ({ object }) =>
        toLines(
          object
            .getHistory()
            .toReversed()
            .slice(0, 10)
            .map(({ id, revision, revisions = [], deployedAt }) => (
              <>
                {id}: {revision ?? revisions.join(", ")}, {toAge(deployedAt)}
              </>
            )),
        ),
    ],
  ],
  sections: [{ title: "Resources", orderNumber: 10, Component: ManagedResources }],
});
