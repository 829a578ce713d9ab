/*
 * Builds the details of an application, a group of objects rather than one object. Its sections
 * list the workloads, their pods and the related resources, the latter worked out by an injected
 * function and read within an observer. Both object tables use the same columns, and the rows for
 * URLs load behind their own Suspense boundaries.
 */
import { observer } from "mobx-react";
import { Suspense, useMemo } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import type { Application } from "#kube/kinds/application/application.ts";
import { applicationKindBunch } from "#kube/kinds/application/application-store.ts";
import { relatedResourcesInjectionToken } from "#kube/kinds/application/related-resources.ts";
import {
  applicationPodDetailsListColumnInjectionToken,
  type DetailsProps,
} from "#resources/details/items/contracts.ts";
import { DetailItemKubeObjectTable } from "#resources/details/page/detail-item-table.tsx";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { PodsTable } from "#resources/details/workloads/page/pods-table.tsx";
import { StatusText } from "#resources/lists/page/status-text.tsx";
import { NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";
import { ExposedUrls, InternalUrls } from "./application-urls.tsx";

type Props = DetailsProps<Application>;

/**
 * Typed for KubeObject in general, since the tables mix kinds; that is also why the kind gets a
 * column.
 */
const columns = [
  { id: "kind", header: "Kind", size: 120, renderValue: ({ kind }: KubeObject) => kind },
  {
    id: "component",
    header: "Component",
    size: 100,
    // Stays empty for objects without labels or without this one.
    renderValue: ({ metadata }: KubeObject) => metadata.labels?.["app.kubernetes.io/component"],
  },
];

const Workloads = ({ object, ...tab }: Props) => (
  <DetailItemKubeObjectTable<KubeObject>
    objects={object.getWorkloads()}
    columns={columns}
    {...tab}
  />
);

/**
 * An observer, so that pods read from observable state while rendering can update the table.
 */
const Pods = observer(({ object, ...tab }: Props) => (
  <PodsTable
    columnInjectionToken={applicationPodDetailsListColumnInjectionToken}
    pods={object.getPods()}
    {...tab}
  />
));

const OtherResources = observer(({ object, ...tab }: Props) => {
  // The function is injected per cluster, as related objects are looked up in the cluster of the
  // tab. The memo that follows depends on the id rather than on the object, so a remade
  // application with the same id keeps its computed value. Calling get() outside the memo reads
  // that value on each render, which lets the observer track it.
  const getRelated = useInject(relatedResourcesInjectionToken, tab.clusterId);
  // The application is made anew whenever one of its workloads changes.
  const related = useMemo(() => getRelated(object), [getRelated, object.getId()]).get();
  // Flattened into one list in a fixed order by kind, so the message for no resources needs just
  // one check.
  const objects: readonly KubeObject[] = [
    ...related.claims,
    ...related.configMaps,
    ...related.ingresses,
    ...related.secrets,
    ...related.serviceAccounts,
    ...related.services,
    ...related.storageClasses,
  ];

  return objects.length === 0 ? (
    <NoItemsDetailItem>No other resources</NoItemsDetailItem>
  ) : (
    <DetailItemKubeObjectTable objects={objects} columns={columns} {...tab} />
  );
});

/**
 * The label rows use a dash for empty strings as well as for missing values. Each URL row has a
 * Suspense without a fallback, so it stays blank while loading and doesn't hold up the rest of the
 * details.
 */
export const applicationDetailsInjectable = getKindDetails(applicationKindBunch, {
  firstRows: [["Status", ({ object }) => <StatusText status={object.getStatus()} />]],
  rows: [
    ["Application", ({ object }) => object.getApplication() || "—"],
    ["Version", ({ object }) => object.getVersion() || "—"],
    ["Managed By", ({ object }) => object.getManagedBy() || "—"],
    ["Part Of", ({ object }) => object.getPartOf() || "—"],
    [
      "Internal URLs",
      (props) => (
        <Suspense>
          <InternalUrls {...props} />
        </Suspense>
      ),
    ],
    [
      "Exposed URLs",
      (props) => (
        <Suspense>
          <ExposedUrls {...props} />
        </Suspense>
      ),
    ],
  ],
  sections: [
    { title: "Workloads", orderNumber: 10, Component: Workloads },
    { title: "Pods", orderNumber: 20, Component: Pods },
    { title: "Other Resources", orderNumber: 30, Component: OtherResources },
  ],
});
