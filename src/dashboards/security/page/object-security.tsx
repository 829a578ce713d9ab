/*
 * Adds a "Security" section to the details of workloads, pods and roles. From the object shown,
 * what it has made and its pods are looked up; the pods bring in their images, and the object with
 * what it has made brings in the reports of the operator. Whether the operator is detected, and
 * whether the kind is a role, decides which report stores are subscribed to and which of them are
 * asked for a status when nothing is found. Reports of different kinds are flattened into one list
 * of titles, links and counts, so the component that draws them need not know where they came
 * from.
 */
import { orderBy, uniq } from "es-toolkit";
import { computed, observable } from "mobx";
import { observer } from "mobx-react";
import { useEffect, useMemo } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { useInjectDeferAwait } from "#core/container/components/use-sync-inject.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { ownedJobsForInjectionToken } from "#kube/kinds/job/owned-jobs.ts";
import { isPod, type Pod } from "#kube/kinds/pod/pod.ts";
import { podsByOwnerIdForInjectionToken } from "#kube/kinds/pod/pod-indexes.ts";
import {
  getRevision,
  replicaSetsByOwnerIdForInjectionToken,
} from "#kube/kinds/replica-set/replica-sets-by-owner.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import { subscribeStoresInjectionToken } from "#kube/stores/contracts.ts";
import { showKubeObjectDetailsPanelInjectionToken } from "#resources/details/contracts.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { registerKubeDetailSection } from "#resources/details/page/register-kube-detail-section.ts";
import { DrawerItem, NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";
import { detectTrivyOperatorInjectionToken } from "../contracts.ts";
import {
  getReportsAboutFirst,
  getStatusWithoutReports,
  operatorClusterRbacAssessmentStoreInjectable,
  operatorConfigAuditStoreInjectable,
  operatorExposedSecretStoreInjectable,
  operatorRbacAssessmentStoreInjectable,
  operatorVulnerabilityStoreInjectable,
} from "../report-stores.ts";
import { noFindings, type SeverityCounts } from "../severities.ts";
import { ociImageStoreInjectionToken } from "../stores.ts";
import {
  createClusterRbacAssessment,
  createConfigAudit,
  createRbacAssessment,
} from "../trivy-resources.ts";
import { InteractiveElement } from "./drawer-parts.tsx";
import { OperatorInstallNotice } from "./operator-notice.tsx";
import { DetailsScanStatus, Findings } from "./scan-status.tsx";
import { SeveritySummary } from "./severities.tsx";

/** A report about an object, which has details of its own. */
type TrivyResource = {
  readonly title: string;
  /**
   * The noun for what is counted, such as "failed checks".
   */
  readonly things: string;
  /**
   * Both the address to open on a click and the React key of the row, so two entries of one list
   * must not share it.
   */
  readonly selfLink: string;
  readonly counts: SeverityCounts;
};

/** The vulnerabilities of an object of the cluster, and of the images of its pods. */
export const ObjectDetailsVulnerabilities = observer(
  ({
    resources,
    pods,
    clusterId,
    tabId,
  }: ClusterTab & {
    readonly resources: readonly TrivyResource[];
    readonly pods: readonly Pod[];
  }) => {
    const images = useInject(ociImageStoreInjectionToken, { clusterId }).getImagesOfPods(pods);
    const show = useInjectDeferAwait(showKubeObjectDetailsPanelInjectionToken, tabId);

    const toLink = (selfLink: string, text: string) => (
      <InteractiveElement $onClick={() => show({ clusterId, selfLink })}>{text}</InteractiveElement>
    );

    // Any other status, even "loading", keeps the notice away. With no images at all, `every` is
    // true, so an object without pods or resources gets the notice too; the notice itself renders
    // nothing once the operator is detected.
    const isAllUnknown =
      images.every((image) => image.vulnerabilities.get().status === "unknown") &&
      resources.length === 0;

    return (
      <>
        {isAllUnknown && <OperatorInstallNotice clusterId={clusterId} />}
        {images.map((image) => (
          <DrawerItem key={image.selfLink} name="Image">
            {toLink(
              image.selfLink,
              [image.getName(), image.metadata.tag].filter(Boolean).join(":"),
            )}
            <Findings state={image.vulnerabilities.get()} />
          </DrawerItem>
        ))}
        {resources.map(({ title, things, selfLink, counts }) => (
          <DrawerItem key={selfLink} name={toLink(selfLink, title)}>
            <SeveritySummary counts={counts} of={things} />
          </DrawerItem>
        ))}
      </>
    );
  },
);

/** The object, and what it has made: a deployment's reports are about its replica sets. */
const useOwnersAndPods = (object: KubeObject, clusterId: string) => {
  // All three lookups are injected whatever the kind is, because hooks must run in the same order
  // on every render. Only their use depends on the kind.
  const getReplicaSets = useInject(replicaSetsByOwnerIdForInjectionToken, { clusterId });
  const getJobs = useInject(ownedJobsForInjectionToken, { clusterId });
  const getPods = useInject(podsByOwnerIdForInjectionToken, { clusterId });
  const namespace = object.getNs() ?? "";
  const names = { ownerId: object.getId(), namespace };
  // The pods of a Deployment belong to its replica sets, and those of a CronJob to its jobs, so
  // this step in between has to be looked up. Other kinds stand alone.
  const made =
    object.kind === "Deployment"
      ? getReplicaSets(names).get()
      : object.kind === "CronJob"
        ? getJobs(names).get()
        : [];
  // After a rollback, an older replica set is the current one.
  const owners: readonly KubeObject[] = orderBy(
    [object, ...made],
    [getRevision, (owner) => owner.getCreationTimestamp()],
    ["desc", "desc"],
  );

  // A pod is its own only pod. Otherwise the pods are collected in the order of the owners: of two
  // replica sets with revisions 3 and 2, those of revision 3 come first. `uniq` keeps the first
  // occurrence, so a pod found through two owners is listed once.
  return {
    owners,
    pods: isPod(object)
      ? [object]
      : namespace
        ? uniq(owners.flatMap((owner) => getPods({ ownerId: owner.getId(), namespace }).get()))
        : [],
  };
};

/**
 * Injects all five report stores for every object, as hooks cannot depend on the kind, but
 * subscribes only to those in `stores`. The lookups go through all five; a store that has nothing
 * about the owners adds no rows.
 */
const SecurityOfObject = observer(({ object, clusterId, tabId }: DetailsProps) => {
  const hasOperator = useInject(detectTrivyOperatorInjectionToken, clusterId);
  const subscribeStores = useInject(subscribeStoresInjectionToken, { clusterId });
  const vulnerabilities = useInject(operatorVulnerabilityStoreInjectable, { clusterId });
  const secrets = useInject(operatorExposedSecretStoreInjectable, { clusterId });
  const audits = useInject(operatorConfigAuditStoreInjectable, { clusterId });
  const roles = useInject(operatorRbacAssessmentStoreInjectable, { clusterId });
  const clusterRoles = useInject(operatorClusterRbacAssessmentStoreInjectable, { clusterId });
  const { owners, pods } = useOwnersAndPods(object, clusterId);
  const namespace = object.getNs();
  // True for "Role" and "ClusterRole" alike; the namespace tells them apart below.
  const isRole = object.kind.endsWith("Role");

  // Memoised because the effect below depends on it: a new computed on each render would end the
  // subscription and start it again.
  const stores = useMemo(() => {
    const ofRoles = namespace ? [roles] : [clusterRoles];

    // The computed itself is handed to the subscription, not its present value, since the operator
    // may be detected only after the first render.
    return computed(() =>
      hasOperator.get() ? (isRole ? ofRoles : [vulnerabilities, secrets, audits]) : [],
    );
  }, [hasOperator, isRole, namespace, vulnerabilities, secrets, audits, roles, clusterRoles]);

  useEffect(() => {
    // Of a large cluster, nobody should wait for all reports to see those of one object.
    const unsubscribe = subscribeStores(
      stores,
      namespace ? { namespaces: observable.box([namespace], { deep: false }) } : {},
    );

    // `void` drops what the call returns, as React expects nothing back from a cleanup.
    return () => void unsubscribe();
  }, [subscribeStores, stores, namespace]);

  // Each row has a title, the noun for its counts, the reports found and, where the link should
  // lead to another object than the report, a builder that makes that object from the metadata.
  // The order here is the order on screen.
  const reports = [
    [
      "Vulnerabilities",
      "vulnerabilities",
      // Those of pods stand with their images. Between two runs, or scaled to none, there are only the reports.
      pods.length === 0 ? getReportsAboutFirst(vulnerabilities, owners) : [],
      undefined,
    ],
    ["Configuration", "failed checks", getReportsAboutFirst(audits, owners), createConfigAudit],
    ["Exposed Secrets", "exposed secrets", getReportsAboutFirst(secrets, owners), undefined],
    [
      "Rights",
      "failed checks",
      getReportsAboutFirst(clusterRoles, owners),
      createClusterRbacAssessment,
    ],
    ["Rights", "failed checks", getReportsAboutFirst(roles, owners), createRbacAssessment],
  ] as const;
  // Only several reports under one title need telling apart: those of containers app and proxy
  // become "Vulnerabilities (app)" and "Vulnerabilities (proxy)", a single one stays
  // "Vulnerabilities". A report without a summary counts as having no findings.
  const resources = reports.flatMap(([title, things, found, objectBuilder]) =>
    found.map((report) => ({
      title: found.length > 1 ? `${title} (${report.getNote("container.name")})` : title,
      things,
      selfLink: (objectBuilder?.(report.metadata) ?? report).selfLink,
      counts: report.report?.summary ?? noFindings,
    })),
  );
  // Only the stores chosen for this kind are asked, so for a role the vulnerability store has no
  // say.
  const status = getStatusWithoutReports(stores.get());

  return (
    <>
      <ObjectDetailsVulnerabilities
        pods={pods}
        resources={resources}
        clusterId={clusterId}
        tabId={tabId}
      />
      {hasOperator.get() && pods.length === 0 && resources.length === 0 && (
        <NoItemsDetailItem>
          {status === "unknown" ? "No reports" : <DetailsScanStatus status={status} />}
        </NoItemsDetailItem>
      )}
    </>
  );
});

/**
 * These kinds and the branches above belong together: a new kind that owns its pods through
 * something in between also needs a case in `useOwnersAndPods`, and one ending in "Role" is given
 * the role stores.
 */
export const securityOfObjectBunch = registerKubeDetailSection({
  id: "security-of-object",
  label: "Security",
  orderNumber: 30,
  kinds: [
    { apiVersion: "v1", kind: "Pod" },
    ...["Deployment", "StatefulSet", "DaemonSet", "ReplicaSet"].map((kind) => ({
      apiVersion: "apps/v1",
      kind,
    })),
    ...["Job", "CronJob"].map((kind) => ({ apiVersion: "batch/v1", kind })),
    ...["Role", "ClusterRole"].map((kind) => ({
      apiVersion: "rbac.authorization.k8s.io/v1",
      kind,
    })),
  ],
  Component: SecurityOfObject,
});
