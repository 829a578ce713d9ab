/*
 * Turns the reports that the operator leaves in a cluster into the objects that the lists show. A
 * store passes its report stores to FollowingStore as sources, but only while the operator is
 * there, and makeItems derives the items from whatever reports these hold. Objects are remembered
 * by report across all stores, so an unchanged report keeps its object.
 */
import { computed } from "mobx";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import { isDefined } from "#core/utilities/values/defined.ts";
import { tolerate } from "#core/utilities/values/tolerate.ts";
import type { KubeApi } from "#kube/api/kube-api.ts";
import type { BaseKubeObjectStore } from "#kube/stores/base-store.ts";
import type { NamespacedKubeObjectStoreDependencies } from "#kube/stores/namespaced-store.ts";
import { FollowingStore, type Sources } from "./fake-stores.ts";
import type { ChecksReportContent, TrivyReport } from "./reports.ts";
import {
  createClusterRbacAssessment,
  createRbacAssessment,
  type ObjectBuilder,
  type TrivyResourceKubeObject,
} from "./trivy-resources.ts";

type ReportStore = BaseKubeObjectStore<TrivyReport<ChecksReportContent>>;

type Dependencies = NamespacedKubeObjectStoreDependencies & {
  readonly operatorCrdStore: ReportStore;
  readonly hasOperator: Reactive<boolean>;
  readonly subscribeStores: Sources["subscribeStores"];
};

/**
 * Holds its keys weakly, so an object can go once its report is gone. The key is the report alone:
 * if two builders were given the same report, the object of the first would be returned to both.
 */
const made = new WeakMap<TrivyReport, TrivyResourceKubeObject>();

/** The same object as long as the report is the same. */
const toTrivyResource = (
  report: TrivyReport<ChecksReportContent>,
  objectBuilder: ObjectBuilder,
): TrivyResourceKubeObject =>
  getOrInsertWith(made, report, () => {
    // The builder sees only the metadata. The content is set afterwards, which also works out the
    // highest severity.
    const resource = objectBuilder(report.metadata);
    resource.setReport(report.report);

    return resource;
  });

type Owner = {
  readonly kind: string;
  readonly uid: string;
  /** Leaves out those with which nothing is wrong. */
  readonly vulnerableOnly?: boolean;
};

/** Shows the reports of a kind as objects of our own. */
export class TrivyResourceBaseStore extends FollowingStore<TrivyResourceKubeObject> {
  readonly #reports: readonly (readonly [ReportStore, ObjectBuilder])[];
  readonly #hasOperator: Reactive<boolean>;

  constructor(
    dependencies: Dependencies,
    api: KubeApi<TrivyResourceKubeObject>,
    objectBuilder: ObjectBuilder,
    others: readonly (readonly [ReportStore, ObjectBuilder])[] = [],
  ) {
    const { operatorCrdStore, hasOperator, subscribeStores } = dependencies;
    // Kept in a local constant because `this` cannot be used before super returns. The computed
    // below closes over it, so it would work even if it were read while the parent is being
    // constructed.
    const reports = [[operatorCrdStore, objectBuilder] as const, ...others];

    super(dependencies, api, {
      // Clusters without the operator would refuse each request.
      needed: computed(() => (hasOperator.get() ? reports.map(([store]) => store) : [])),
      subscribeStores,
    });
    this.#reports = reports;
    this.#hasOperator = hasOperator;
  }

  get operatorApiAvailable(): boolean {
    return this.#hasOperator.get();
  }

  /** Those of all namespaces. */
  get allItems(): readonly TrivyResourceKubeObject[] {
    return this.items;
  }

  /**
   * Kind and uid have to match in the same owner reference: an object owned by a Pod with uid 1
   * and a Node with uid 2 is not found for a Pod with uid 2.
   */
  getItemsByOwner({
    kind,
    uid,
    vulnerableOnly = false,
  }: Owner): readonly TrivyResourceKubeObject[] {
    return this.items.filter(
      (item) =>
        item.getOwnerRefs().some((owner) => owner.kind === kind && owner.uid === uid) &&
        (!vulnerableOnly || item.hasVulnerabilities()),
    );
  }

  /**
   * Items keep the order of the sources, with those of operatorCrdStore first. A report for which
   * tolerate yields undefined is left out, and the others stay.
   */
  protected makeItems(): readonly TrivyResourceKubeObject[] {
    return this.#reports.flatMap(([store, objectBuilder]) =>
      store.items
        .map(tolerate((report) => toTrivyResource(report, objectBuilder)))
        .filter(isDefined),
    );
  }
}

/** The findings about the roles of namespaces and those of the cluster. */
export class RoleStore extends TrivyResourceBaseStore {
  /**
   * Takes its own store out of the dependencies and hands it on as a further source with its own
   * builder, so that reports on cluster roles become ClusterRbacAssessment objects.
   */
  constructor(
    {
      operatorClusterRbacAssessmentStore,
      ...dependencies
    }: Dependencies & { readonly operatorClusterRbacAssessmentStore: ReportStore },
    api: KubeApi<TrivyResourceKubeObject>,
  ) {
    super(dependencies, api, createRbacAssessment, [
      [operatorClusterRbacAssessmentStore, createClusterRbacAssessment],
    ]);
  }

  get allRoleItems(): readonly TrivyResourceKubeObject[] {
    return this.items;
  }
}
