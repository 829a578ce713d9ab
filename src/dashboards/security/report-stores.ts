import { maxBy } from "es-toolkit";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { type ImageScanResult, ScanSource } from "#dashboards/registries/contracts.ts";
import type { KubeApi } from "#kube/api/kube-api.ts";
import type { KubeObject, KubeObjectConstructor } from "#kube/api/kube-object.ts";
import { createKubeApiForClusterInjectionToken } from "#kube/internal-proxy/contracts.ts";
import type { BaseKubeObjectStore } from "#kube/stores/base-store.ts";
import { kubeObjectStoreLifecycle, type StoreParameter } from "#kube/stores/contracts.ts";
import {
  NamespacedKubeObjectStore,
  type NamespacedKubeObjectStoreDependencies,
} from "#kube/stores/namespaced-store.ts";
import { NonNamespacedKubeObjectStore } from "#kube/stores/non-namespaced-store.ts";
import {
  namespacedStoreDependenciesInjectable,
  storeDependenciesInjectable,
} from "#kube/stores/store-dependencies.ts";
import { createStoreIndex, getItemsByOwnerId } from "#kube/stores/store-index.ts";
import { getKeysOfReport } from "./image-keys.ts";
import type { OciImage, ScanStatus } from "./oci-image.ts";
import {
  ClusterRbacAssessmentReport,
  ConfigAuditReport,
  ExposedSecretReport,
  type ExposedSecretReportContent,
  type ImageReportContent,
  RbacAssessmentReport,
  type ReportedSecret,
  type ReportedVulnerability,
  type TrivyReport,
  VulnerabilityReport,
  type VulnerabilityReportContent,
} from "./reports.ts";
import { countSeverities, type SeverityCounts } from "./severities.ts";

// Clusters serve these kinds as they are, too, for who wants to see a whole report. So the stores here, which keep
// little of each, are not among those that belong to a kind.

type ImageReport = TrivyReport<ImageReportContent>;

const findByKey = createStoreIndex((report: ImageReport) => getKeysOfReport(report));

/** Each workload that runs an image has a report of its own, made at another time. */
const findNewest = (reports: readonly ImageReport[]): ImageReport | undefined =>
  maxBy(reports, ({ report }) => Date.parse(report?.updateTimestamp ?? "") || 0);

/**
 * By its digest or, where no report has that, by its tag. A tag moves, so what names the digest of another image
 * is about that one.
 */
const findReport = <Report extends ImageReport>(
  store: BaseKubeObjectStore<Report>,
  image: OciImage,
): Report | undefined =>
  image
    .getKeys()
    .map((key) =>
      findNewest(
        findByKey(store as unknown as BaseKubeObjectStore<ImageReport>, key).filter(
          ({ report }) => !image.isOtherImage(report?.artifact?.digest),
        ),
      ),
    )
    .find(Boolean) as Report | undefined;

/** The reports about the first of some objects that has any. Some are made for each container. */
export const getReportsAboutFirst = <Report extends TrivyReport>(
  store: BaseKubeObjectStore<Report>,
  owners: readonly KubeObject[],
): readonly Report[] =>
  owners
    .map((owner) => getItemsByOwnerId(store, owner.getId()))
    .find((reports) => reports.length > 0) ?? [];

/** What is known without any report: some may be on their way, or this user must not read them. */
export const getStatusWithoutReports = (
  stores: readonly Pick<BaseKubeObjectStore, "failedLoading" | "mayBeListed" | "isComplete">[],
): ScanStatus => {
  if (stores.some((store) => store.failedLoading || !store.mayBeListed)) {
    return "unreadable";
  }

  return stores.every((store) => store.isComplete) ? "unknown" : "loading";
};

/** The result of an image's scan. */
export type ScannedImage = Omit<ImageScanResult, "vulnerabilities"> & {
  /** There are thousands of them, so they belong to all images that have them. */
  readonly vulnerabilities: readonly ReportedVulnerability[];
  readonly counts: SeverityCounts;
};

/** Reports about images that run in a namespace. */
export class NamespacedOperatorBaseStore<
  Report extends ImageReport,
> extends NamespacedKubeObjectStore<Report> {
  getByImage(image: OciImage): Report | undefined {
    return findReport(this, image);
  }
}

/** Reports about images that the cluster itself runs. */
export class NonNamespacedOperatorBaseStore<
  Report extends ImageReport,
> extends NonNamespacedKubeObjectStore<Report> {
  getByImage(image: OciImage): Report | undefined {
    return findReport(this, image);
  }
}

export class OperatorVulnerabilityStore extends NamespacedOperatorBaseStore<
  TrivyReport<VulnerabilityReportContent>
> {
  /** Earlier versions of the operator had another name. */
  getByContainerName(name: string): readonly TrivyReport<VulnerabilityReportContent>[] {
    const found = this.getByLabel({ "trivy-operator.container.name": name });

    return found.length > 0 ? found : this.getByLabel({ "starboard.container.name": name });
  }

  getVulnerabilitiesByImage(image: OciImage): ScannedImage | undefined {
    const { vulnerabilities, artifact, updateTimestamp, scanner, summary } =
      this.getByImage(image)?.report ?? {};

    return (
      vulnerabilities && {
        source: ScanSource.TrivyOperatorApi,
        scanDate: updateTimestamp,
        vulnerabilities,
        counts: summary ?? countSeverities(vulnerabilities),
        imageId: image.getId(),
        imageMatch:
          artifact?.digest && artifact.digest === image.metadata.digest ? "digest" : "tag",
        scanner,
      }
    );
  }
}

export class OperatorExposedSecretStore extends NamespacedOperatorBaseStore<
  TrivyReport<ExposedSecretReportContent>
> {
  getExposedSecretsByImage(image: OciImage): readonly ReportedSecret[] | undefined {
    return this.getByImage(image)?.report?.secrets;
  }
}

/** Reports can be as large as a megabyte. Reading many at once, the window would stand still. */
const pageSize = 5;

const getApiInjectable = <Report extends TrivyReport>(
  id: string,
  reportClass: KubeObjectConstructor<Report>,
) =>
  getInjectable({
    id,
    lifecycle: getKeyedSingletonLifecycle<string>(),
    instantiate: (di, clusterId: string): KubeApi<Report> =>
      di.inject(createKubeApiForClusterInjectionToken)(clusterId, reportClass, undefined, {
        pageSize,
      }),
  });

/** The API and the store of reports about what is in a namespace. */
const declareReports = <Report extends TrivyReport, Store>(
  id: string,
  reportClass: KubeObjectConstructor<Report>,
  Store: new (dependencies: NamespacedKubeObjectStoreDependencies, api: KubeApi<Report>) => Store,
) => {
  const apiInjectable = getApiInjectable(`${id}-api`, reportClass);

  return [
    apiInjectable,
    getInjectable({
      id: `${id}-store`,
      lifecycle: kubeObjectStoreLifecycle,
      instantiate: async (di, { clusterId }: StoreParameter) =>
        new Store(
          await di.inject(namespacedStoreDependenciesInjectable, clusterId),
          di.inject(apiInjectable, clusterId),
        ),
    }),
  ] as const;
};

export const [operatorVulnerabilityApiInjectable, operatorVulnerabilityStoreInjectable] =
  declareReports("operator-vulnerability", VulnerabilityReport, OperatorVulnerabilityStore);

export const [operatorExposedSecretApiInjectable, operatorExposedSecretStoreInjectable] =
  declareReports("operator-exposed-secret", ExposedSecretReport, OperatorExposedSecretStore);

export const [operatorConfigAuditApiInjectable, operatorConfigAuditStoreInjectable] =
  declareReports(
    "operator-config-audit",
    ConfigAuditReport,
    NamespacedKubeObjectStore<ConfigAuditReport>,
  );

export const [operatorRbacAssessmentApiInjectable, operatorRbacAssessmentStoreInjectable] =
  declareReports(
    "operator-rbac-assessment",
    RbacAssessmentReport,
    NamespacedKubeObjectStore<RbacAssessmentReport>,
  );

export const operatorClusterRbacAssessmentApiInjectable = getApiInjectable(
  "operator-cluster-rbac-assessment-api",
  ClusterRbacAssessmentReport,
);

export const operatorClusterRbacAssessmentStoreInjectable = getInjectable({
  id: "operator-cluster-rbac-assessment-store",
  lifecycle: kubeObjectStoreLifecycle,
  instantiate: async (di, { clusterId }: StoreParameter) =>
    new NonNamespacedKubeObjectStore(
      di.inject(storeDependenciesInjectable, clusterId),
      di.inject(operatorClusterRbacAssessmentApiInjectable, clusterId),
    ),
});
