/*
 * Keeps a store of applications that are computed from the stores of workloads, not fetched.
 * Loading subscribes to those stores, waits until they are settled, groups their workloads and
 * tells the listeners. Subscribing sets up a reaction that groups them again when they change.
 * Pods are read lazily by each application, so a new pod shows up without the list being made
 * again. Lookups search the items the store has taken over, which can lag behind the workloads for
 * a moment.
 */
import { observable, reaction, runInAction, when } from "mobx";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import { onAbort } from "#core/utilities/events/abort.ts";
import { noop } from "#core/utilities/values/defined.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import type { KubeApi } from "#kube/api/kube-api.ts";
import {
  type KubeObject,
  matchesDescriptor,
  type ResourceDescriptor,
} from "#kube/api/kube-object.ts";
import { type DaemonSet, daemonSetStoreInjectionToken } from "#kube/kinds/daemon-set/daemon-set.ts";
import {
  type Deployment,
  deploymentStoreInjectionToken,
} from "#kube/kinds/deployment/deployment.ts";
import { type Pod, type PodStore, podStoreInjectionToken } from "#kube/kinds/pod/pod.ts";
import {
  type ReplicaSet,
  replicaSetStoreInjectionToken,
} from "#kube/kinds/replica-set/replica-set.ts";
import {
  type StatefulSet,
  statefulSetStoreInjectionToken,
} from "#kube/kinds/stateful-set/stateful-set.ts";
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

/**
 * The workloads include those that belong to no application, so there can be more of them than the
 * applications hold.
 */
export type LoadedApplications = {
  readonly clusterId: string;
  readonly applications: readonly Application[];
  readonly workloads: readonly Workload[];
};

/** Told of the applications of a cluster once they are known. */
export const onApplicationsLoadedInjectionToken = getInjectionToken2<
  () => (loaded: LoadedApplications) => unknown
>({ id: "on-applications-loaded", cardinality: "zero-or-many" })();

/** The stores of workloads, by their kinds. */
type WorkloadStores = {
  readonly Deployment: BaseKubeObjectStore<Deployment>;
  readonly StatefulSet: BaseKubeObjectStore<StatefulSet>;
  readonly DaemonSet: BaseKubeObjectStore<DaemonSet>;
  readonly ReplicaSet: BaseKubeObjectStore<ReplicaSet>;
};

/**
 * What the store needs from the container, passed in ready-made. tellLoaded takes no clusterId,
 * since the factory below adds it.
 */
type Sources = {
  readonly pods: PodStore;
  readonly stores: WorkloadStores;
  readonly subscribeStores: (stores: readonly BaseKubeObjectStore[]) => Disposer;
  readonly tellLoaded: (loaded: Omit<LoadedApplications, "clusterId">) => void;
};

/** Makes the applications of what the stores of workloads hold, and makes them anew as that changes. */
export class ApplicationStore extends NamespacedKubeObjectStore<Application> {
  readonly #sources: Sources;
  /** Those of the workloads that applications are made of. */
  readonly #workloadStores: readonly BaseKubeObjectStore<Workload>[];
  /**
   * Holds one signal for each running subscription. It is observable so that isSubscribed can be
   * tracked, and shallow so that MobX leaves the signals as they are.
   */
  readonly #subscriptions = observable.set<AbortSignal>([], { deep: false });

  constructor(
    dependencies: NamespacedKubeObjectStoreDependencies,
    api: KubeApi<Application>,
    sources: Sources,
  ) {
    super(dependencies, api);
    this.#sources = sources;
    const { Deployment, StatefulSet, DaemonSet } = sources.stores;
    // The order counts: grouping keeps it, and the first workload gives an application its name
    // and labels, so a Deployment goes before a StatefulSet. Replica sets are left out because
    // they only lead from a Deployment to its pods.
    this.#workloadStores = [Deployment, StatefulSet, DaemonSet];
  }

  /** Whether it follows the changes of the workloads. */
  get isSubscribed(): boolean {
    return this.#subscriptions.size > 0;
  }

  getStores(): WorkloadStores {
    return this.#sources.stores;
  }

  /** Those that applications are made of, whether they belong to one or not. */
  getAllWorkloads(): readonly Workload[] {
    return this.#workloadStores.flatMap((store) => store.items);
  }

  /** The applications as they are now, which the store itself may not know yet. */
  getApplicationList(): readonly Application[] {
    // The callback for pods is only handed on here and runs when an application is asked for its
    // pods. A reaction on this list therefore follows workloads, not pods.
    return groupWorkloads(this.getAllWorkloads(), (workload) => this.#getPods(workload));
  }

  /** Takes over what has changed. */
  computeApplicationList(items = this.getApplicationList()): void {
    // Since isKept answers false for every item, nothing old is asked to stay beside the new list.
    this.takeOver({ items, isKept: () => false });
  }

  /** The application that begins with a workload: its others don't stand for it. */
  getApplicationFromWorkload(workload: Pick<KubeObject, "getId">): Application | undefined {
    return this.#getByFirstWorkload(workload.getId());
  }

  /**
   * Compares ids and not objects, as a pod may since have been replaced by a newer object of the
   * same id.
   */
  getApplicationFromPod(pod: Pick<Pod, "getId">): Application | undefined {
    return this.items.find((application) =>
      application.getPods().some((each) => each.getId() === pod.getId()),
    );
  }

  /**
   * Follows the first owner only. A replica set owned by the Deployment with uid "a" finds the
   * application whose first workload has the id "a"; one without owners finds none.
   */
  getApplicationFromReplicaSet(
    replicaSet: Pick<KubeObject, "getOwnerRefs">,
  ): Application | undefined {
    const [owner] = replicaSet.getOwnerRefs();

    return owner && this.#getByFirstWorkload(owner.uid);
  }

  override subscribe({
    abortController = new AbortController(),
  }: StoreSubscriptionOptions = {}): Disposer {
    const { signal } = abortController;
    // The first run is immediate, and later changes are gathered for 100 ms, so a burst of them
    // groups the workloads once. The effect receives the list just computed, which spares it the
    // default argument and a second grouping.
    const stop = reaction(() => this.getApplicationList(), this.computeApplicationList, {
      delay: 100,
      fireImmediately: true,
    });
    runInAction(() => this.#subscriptions.add(signal));

    onAbort(signal, () => {
      stop();
      runInAction(() => this.#subscriptions.delete(signal));
    });

    // Stopping goes through the controller, even one that the caller passed in, so whatever else
    // listens to its signal ends too.
    return () => abortController.abort();
  }

  /**
   * Works in two modes. With a signal it waits for the workloads only and stays subscribed until
   * the abort; without one it waits for pods and replica sets as well and then lets go of the
   * stores.
   */
  protected override async loadItems({
    reqInit,
  }: LoadOptions): Promise<Loaded<Application> | undefined> {
    const { pods, subscribeStores } = this.#sources;
    const stores = [pods, ...Object.values(this.getStores())];
    const signal = reqInit?.signal;
    const release = subscribeStores(stores);

    // Who has a signal goes on to follow what was loaded.
    if (signal) {
      onAbort(signal, release);
    }

    // Who follows them sees the workloads at once, and pods as they come.
    const awaited = signal ? this.#workloadStores : stores;
    // A store that failed counts as settled, so a kind that the user may not list doesn't hold up
    // the others.
    const areSettled = () => awaited.every((store) => store.isComplete || store.failedLoading);
    // An abort makes `when` reject. That is swallowed here and handled by the check of the signal
    // below.
    await when(areSettled, signal ? { signal } : {}).catch(noop);

    if (!signal) {
      release();
    }

    // After an abort the stores may be half filled, so no list is returned and no listener is
    // told.
    if (signal?.aborted) {
      return undefined;
    }

    const applications = this.getApplicationList();
    // Listeners are told before the result is returned, so they should use the lists they are
    // given and not the items of this store.
    this.#sources.tellLoaded({ applications, workloads: this.getAllWorkloads() });

    return { items: applications, isKept: () => false };
  }

  /**
   * There is no single application to fetch, so it loads them all without a signal and picks one.
   * This tells the listeners too.
   */
  protected override async loadItem(desc: ResourceDescriptor) {
    const loaded = await this.loadItems({});

    return loaded?.items.find(matchesDescriptor(desc));
  }

  /**
   * Expects the uid of a workload. The second workload of an application finds nothing.
   */
  #getByFirstWorkload(id: string): Application | undefined {
    return this.items.find((application) => application.getWorkload()?.getId() === id);
  }

  /** Also those that a workload has by way of its replica sets. */
  #getPods(workload: Workload): readonly Pod[] {
    // Pods of a Deployment belong to its replica sets, those of a StatefulSet or DaemonSet to the
    // workload itself. Asking for both kinds of owner covers them all.
    const { pods, stores } = this.#sources;
    const owners = [workload, ...getItemsByOwnerId(stores.ReplicaSet, workload.getId())];

    return owners.flatMap((owner) => pods.getPodsByOwnerId(owner.getId()));
  }
}

/**
 * The factory gathers the stores of one cluster: they are injected with the same clusterId as the
 * application store gets.
 */
export const applicationKindBunch = declareNamespacedKind(Application, {
  createStore: async (dependencies, api, di) => {
    const parameter = { clusterId: dependencies.clusterId };
    const subscribeStores = await di.inject(subscribeStoresInjectionToken, parameter);
    const [pods, ReplicaSet, Deployment, StatefulSet, DaemonSet] = await Promise.all([
      di.inject(podStoreInjectionToken, parameter),
      di.inject(replicaSetStoreInjectionToken, parameter),
      di.inject(deploymentStoreInjectionToken, parameter),
      di.inject(statefulSetStoreInjectionToken, parameter),
      di.inject(daemonSetStoreInjectionToken, parameter),
    ]);

    return new ApplicationStore(dependencies, api, {
      pods,
      stores: { Deployment, StatefulSet, DaemonSet, ReplicaSet },
      subscribeStores,
      tellLoaded: (loaded) => {
        // Listeners are looked up anew at each load, and what they return is not awaited.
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
