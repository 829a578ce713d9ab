import { reaction, when } from "mobx";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import { onAbort } from "#core/utilities/events/abort.ts";
import { noop } from "#core/utilities/values/defined.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import type { KubeApi } from "#kube/api/kube-api.ts";
import type { KubeObject, ResourceDescriptor } from "#kube/api/kube-object.ts";
import { daemonSetStoreInjectionToken } from "#kube/kinds/daemon-set/daemon-set.ts";
import { deploymentStoreInjectionToken } from "#kube/kinds/deployment/deployment.ts";
import { type Pod, podStoreInjectionToken } from "#kube/kinds/pod/pod.ts";
import { replicaSetStoreInjectionToken } from "#kube/kinds/replica-set/replica-set.ts";
import { statefulSetStoreInjectionToken } from "#kube/kinds/stateful-set/stateful-set.ts";
import type { Workload } from "#kube/kinds/workload/workload.ts";
import type {
  BaseKubeObjectStore,
  Loaded,
  LoadOptions,
  StoreSubscriptionOptions,
} from "#kube/stores/base-store.ts";
import { subscribeStoresInjectionToken } from "#kube/stores/contracts.ts";
import {
  NamespacedKubeObjectStore,
  type NamespacedKubeObjectStoreDependencies,
} from "#kube/stores/namespaced-store.ts";
import { getItemsByOwnerId } from "#kube/stores/store-index.ts";
import { declareNamespacedKind } from "../declare-kind.ts";
import { Application } from "./application.ts";
import { groupWorkloads } from "./group-workloads.ts";

export type LoadedApplications = {
  readonly clusterId: string;
  readonly applications: readonly Application[];
  readonly workloads: readonly Workload[];
};

/** Told of the applications of a cluster once they are known. */
export const onApplicationsLoadedInjectionToken = getInjectionToken2<
  () => (loaded: LoadedApplications) => unknown
>({ id: "on-applications-loaded", cardinality: "zero-or-many" })();

type Sources = {
  readonly pods: BaseKubeObjectStore<Pod>;
  readonly replicaSets: BaseKubeObjectStore<Workload>;
  /** Those of the workloads that applications are made of. */
  readonly workloads: readonly BaseKubeObjectStore<Workload>[];
  readonly subscribeStores: (stores: readonly BaseKubeObjectStore[]) => Disposer;
  readonly tellLoaded: (loaded: Omit<LoadedApplications, "clusterId">) => void;
};

/** Makes the applications of what the stores of workloads hold, and makes them anew as that changes. */
export class ApplicationStore extends NamespacedKubeObjectStore<Application> {
  readonly #sources: Sources;

  constructor(
    dependencies: NamespacedKubeObjectStoreDependencies,
    api: KubeApi<Application>,
    sources: Sources,
  ) {
    super(dependencies, api);
    this.#sources = sources;
  }

  /** The application that begins with a workload: its others don't stand for it. */
  getApplicationFromWorkload(workload: Pick<KubeObject, "getId">): Application | undefined {
    return this.#getByFirstWorkload(workload.getId());
  }

  getApplicationFromPod(pod: Pick<Pod, "getId">): Application | undefined {
    return this.items.find((application) =>
      application.getPods().some((each) => each.getId() === pod.getId()),
    );
  }

  getApplicationFromReplicaSet(
    replicaSet: Pick<KubeObject, "getOwnerRefs">,
  ): Application | undefined {
    const [owner] = replicaSet.getOwnerRefs();

    return owner && this.#getByFirstWorkload(owner.uid);
  }

  override subscribe({
    abortController = new AbortController(),
  }: StoreSubscriptionOptions = {}): Disposer {
    const stop = reaction(
      () => this.#makeApplications(),
      (items) => this.takeOver({ items, isKept: () => false }),
      { delay: 100, fireImmediately: true },
    );

    onAbort(abortController.signal, stop);

    return () => abortController.abort();
  }

  protected override async loadItems({
    reqInit,
  }: LoadOptions): Promise<Loaded<Application> | undefined> {
    const { pods, replicaSets, workloads, subscribeStores } = this.#sources;
    const stores = [pods, replicaSets, ...workloads];
    const signal = reqInit?.signal;
    const release = subscribeStores(stores);

    // Who has a signal goes on to follow what was loaded.
    if (signal) {
      onAbort(signal, release);
    }

    // Who follows them sees the workloads at once, and pods as they come.
    const awaited = signal ? workloads : stores;
    const areSettled = () => awaited.every((store) => store.isLoaded || store.failedLoading);
    await when(areSettled, signal ? { signal } : {}).catch(noop);

    if (!signal) {
      release();
    }

    if (signal?.aborted) {
      return undefined;
    }

    const applications = this.#makeApplications();
    this.#sources.tellLoaded({
      applications,
      workloads: workloads.flatMap((store) => store.items),
    });

    return { items: applications, isKept: () => false };
  }

  protected override async loadItem({ name, namespace }: ResourceDescriptor) {
    const loaded = await this.loadItems({});

    return loaded?.items.find((item) => item.getName() === name && item.getNs() === namespace);
  }

  #getByFirstWorkload(id: string): Application | undefined {
    return this.items.find((application) => application.getWorkload()?.getId() === id);
  }

  #makeApplications(): readonly Application[] {
    const workloads = this.#sources.workloads.flatMap((store) => store.items);

    return groupWorkloads(workloads, (workload) => this.#getPods(workload));
  }

  /** Also those that a workload has by way of its replica sets. */
  #getPods(workload: Workload): readonly Pod[] {
    const { pods, replicaSets } = this.#sources;
    const owners = [workload, ...getItemsByOwnerId(replicaSets, workload.getId())];

    return owners.flatMap((owner) => getItemsByOwnerId(pods, owner.getId()));
  }
}

export const applicationKindBunch = declareNamespacedKind(Application, {
  createStore: async (dependencies, api, di) => {
    const parameter = { clusterId: dependencies.clusterId };
    const subscribeStores = await di.inject(subscribeStoresInjectionToken, parameter);
    const [pods, replicaSets, ...workloads] = await Promise.all([
      di.inject(podStoreInjectionToken, parameter),
      di.inject(replicaSetStoreInjectionToken, parameter),
      di.inject(deploymentStoreInjectionToken, parameter),
      di.inject(statefulSetStoreInjectionToken, parameter),
      di.inject(daemonSetStoreInjectionToken, parameter),
    ]);

    return new ApplicationStore(dependencies, api, {
      pods,
      replicaSets,
      workloads,
      subscribeStores,
      tellLoaded: (loaded) => {
        for (const tell of di.injectMany(onApplicationsLoadedInjectionToken)) {
          tell({ clusterId: dependencies.clusterId, ...loaded });
        }
      },
    });
  },
});
export const applicationApiInjectionToken = applicationKindBunch.apiInjectionToken;
export const applicationStoreInjectionToken = applicationKindBunch.storeInjectionToken;
export const isApplication = applicationKindBunch.isOfKind;
