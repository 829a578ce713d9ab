/*
 * Describes how to sum up each kind of workload, and how to count the states of its objects. An
 * entry of the list at the end takes the container and a cluster, awaits the store of its kind,
 * and gives a summary whose status is computed from the items of that store. Each object yields a
 * word in lower case, and countStatuses later matches the words with the keys of the colour table.
 * That table thus sets the known words, their colours and their rank.
 */
import { computed, type IComputedValue } from "mobx";
import type { Di } from "#core/container/di.ts";
import type { InjectionToken } from "#core/container/injection-token.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { cronJobStoreInjectionToken } from "#kube/kinds/cron-job/cron-job.ts";
import { daemonSetStoreInjectionToken } from "#kube/kinds/daemon-set/daemon-set.ts";
import { deploymentStoreInjectionToken } from "#kube/kinds/deployment/deployment.ts";
import { getHumanReadableStatus } from "#kube/kinds/deployment/deployment-status.ts";
import { jobStoreInjectionToken } from "#kube/kinds/job/job.ts";
import { getJobStatusText } from "#kube/kinds/job/job-status-text.ts";
import { podStoreInjectionToken } from "#kube/kinds/pod/pod.ts";
import { replicaSetStoreInjectionToken } from "#kube/kinds/replica-set/replica-set.ts";
import { statefulSetStoreInjectionToken } from "#kube/kinds/stateful-set/stateful-set.ts";
import type { BaseKubeObjectStore } from "#kube/stores/base-store.ts";
import type { StoreParameter } from "#kube/stores/contracts.ts";

/** Words for the states of workloads with their colours in the theme, the most urgent first. */
export const statusColors = {
  failed: "colorError",
  error: "colorError",
  evicted: "colorError",
  unavailable: "colorError",
  stalled: "colorWarning",
  pending: "colorWarning",
  paused: "colorWarning",
  updating: "colorInfo",
  scaling: "colorInfo",
  running: "colorOk",
  scheduled: "colorOk",
  succeeded: "colorSuccess",
  suspended: "colorTerminated",
  stopped: "colorTerminated",
  unknown: "colorVague",
} as const;

export type StatusWord = keyof typeof statusColors;

/**
 * Object.keys keeps the order in which such keys are written, so moving a line in the table
 * changes which word wins and where it stands in the bar.
 */
const order = Object.keys(statusColors) as readonly StatusWord[];

/** Of several words for one object, the most urgent one. */
const reduceStatuses = (statuses: readonly string[]): StatusWord =>
  order.find((word) => statuses.includes(word)) ?? "unknown";

/** How many objects are in each state, as far as there are any. */
export const countStatuses = (
  statuses: Iterable<readonly string[]>,
): readonly (readonly [word: StatusWord, count: number])[] => {
  // Each object counts once, under its most urgent word: ["running", "failed"] counts as failed. A
  // word that is no key of the table, such as "crashloopbackoff", counts as unknown.
  const groups = Map.groupBy([...statuses].map(reduceStatuses), (word) => word);

  // Goes through the ranked words instead of the groups, as these stand in the order in which the
  // objects came.
  return order.flatMap((word) => {
    const { length = 0 } = groups.get(word) ?? [];

    return length > 0 ? [[word, length] as const] : [];
  });
};

export type WorkloadSummary = {
  readonly title: string;
  /** That of its list. */
  readonly resource: string;
  /**
   * Kept beside the status because an empty status may mean no objects or an incomplete store, and
   * the store can tell which.
   */
  readonly store: BaseKubeObjectStore;
  /** The words for the state of each object, once all are there. */
  readonly status: IComputedValue<readonly (readonly string[])[]>;
};

const getWordOfReplicas = (ready: number, desired: number): StatusWord => {
  // Has to come first: 0 ready of 0 desired would pass the test below and count as running. Of 3
  // desired, 2 ready give "pending" and 3 give "running".
  if (desired === 0) {
    return "stopped";
  }

  return ready >= desired ? "running" : "pending";
};

const getSummary =
  <Item extends KubeObject>(
    title: string,
    resource: string,
    storeInjectionToken: InjectionToken<MaybePromise<BaseKubeObjectStore<Item>>, StoreParameter>,
    getWord: (item: Item) => string,
  ) =>
  async (di: Di, clusterId: string): Promise<WorkloadSummary> => {
    const store = await di.inject(storeInjectionToken, { clusterId });
    // Of thousands of objects, only a few have changed since the last time.
    const words = new WeakMap<Item, readonly string[]>();
    // Keeps the word for as long as the object itself lives. This relies on a changed object
    // coming as a new instance: one that was changed in place would keep its old word. Lower case
    // is what the keys of the table need.
    const getWords = (item: Item) =>
      getOrInsertWith(words, item, () => [getWord(item).toLowerCase()]);

    // The status stays empty until the store is complete, so that no half-loaded list passes for
    // the whole.
    return {
      title,
      resource,
      store,
      status: computed(() => (store.isComplete ? store.items.map(getWords) : [])),
    };
  };

/**
 * The order is that of the rows in the overview. The second argument of each is also its row id
 * and the key by which it is shown or left out, so it has to match the form that the set of shown
 * resources uses.
 */
export const workloadSummaries = [
  getSummary("Pods", "/api/pods", podStoreInjectionToken, (pod) => pod.getStatus()),
  getSummary(
    "Deployments",
    "/apis/apps/deployments",
    deploymentStoreInjectionToken,
    getHumanReadableStatus,
  ),
  getSummary("Daemon Sets", "/apis/apps/daemonsets", daemonSetStoreInjectionToken, (set) =>
    getWordOfReplicas(set.getReadyNumber(), set.getDesiredNumber()),
  ),
  getSummary("Stateful Sets", "/apis/apps/statefulsets", statefulSetStoreInjectionToken, (set) =>
    getWordOfReplicas(set.getCurrentReadyReplicas(), set.getDesiredReplicas()),
  ),
  getSummary("Replica Sets", "/apis/apps/replicasets", replicaSetStoreInjectionToken, (set) =>
    getWordOfReplicas(set.getCurrentReadyReplicas(), set.getDesiredReplicas()),
  ),
  getSummary("Jobs", "/apis/batch/jobs", jobStoreInjectionToken, (job) => {
    const status = getJobStatusText(job);

    // "Complete" is no key of the colour table and would count as unknown, while "succeeded" is
    // one.
    return status === "Complete" ? "Succeeded" : status;
  }),
  getSummary("Cron Jobs", "/apis/batch/cronjobs", cronJobStoreInjectionToken, (cronJob) =>
    cronJob.isSuspended() ? "Suspended" : "Scheduled",
  ),
];
