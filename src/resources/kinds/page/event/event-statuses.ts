import { maxBy } from "es-toolkit";
import { getInjectableBunch } from "#core/container/bunch.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { CronJob } from "#kube/kinds/cron-job/cron-job.ts";
import type { KubeEvent } from "#kube/kinds/event/event.ts";
import { eventsForObjectForInjectionToken } from "#kube/kinds/event/events-for-object.ts";
import { Pod } from "#kube/kinds/pod/pod.ts";
import { kubeObjectStoreLifecycle } from "#kube/stores/contracts.ts";
import {
  type KubeObjectStatusText,
  kubeObjectStatusTextInjectionToken,
} from "#resources/object-status/contracts.ts";

// Warns of objects by what the cluster has lately recorded of them

type GetEvents = (object: KubeObject) => readonly KubeEvent[];

/** The one that was seen last. */
const getWarning = (events: readonly KubeEvent[]): KubeObjectStatusText | undefined => {
  const warning = maxBy(
    events.filter((event) => event.isWarning()),
    (event) => Date.parse(event.getLastTimestamp() ?? event.metadata.creationTimestamp ?? ""),
  );

  return warning && { text: warning.message ?? "", timestamp: warning.metadata.creationTimestamp };
};

const resolveStatus = (object: KubeObject, getEvents: GetEvents) => getWarning(getEvents(object));

/**
 * What has gone wrong with a pod that runs by now is of no interest. What a container waits for says more than
 * events, some of which come again and again and harm nobody.
 */
const resolveStatusForPod = (object: KubeObject, getEvents: GetEvents) => {
  if (!(object instanceof Pod)) {
    return resolveStatus(object, getEvents);
  }

  if (!object.hasIssues()) {
    return undefined;
  }

  const waiting = object.getContainerStatuses().find(({ state }) => state?.waiting?.message);

  return waiting?.state?.waiting?.message
    ? {
        text: waiting.state.waiting.message,
        timestamp: waiting.lastState?.terminated?.finishedAt,
      }
    : resolveStatus(object, getEvents);
};

/** Of one that never runs, the controller says over and over that it had nothing to start. */
const resolveStatusForCronJob = (object: KubeObject, getEvents: GetEvents) => {
  const events = getEvents(object);
  const isToldOnlyOfMissedStarts = events.every(({ reason }) => reason === "FailedNeedsStart");

  return object instanceof CronJob && object.isNeverRun() && isToldOnlyOfMissedStarts
    ? undefined
    : getWarning(events);
};

const getStatusText = (apiVersion: string, kind: string, resolve = resolveStatus) =>
  getInjectable({
    id: `${apiVersion}-${kind}-status-text`,
    injectionToken: kubeObjectStatusTextInjectionToken.for(apiVersion).for(kind),
    lifecycle: kubeObjectStoreLifecycle,
    instantiate: async (di: Di, { clusterId }) => {
      const eventsFor = await di.inject(eventsForObjectForInjectionToken, { clusterId });

      return (object: KubeObject) =>
        resolve(object, ({ metadata: { uid } }) => eventsFor({ uid }).get());
    },
  });

export const eventStatusTexts = getInjectableBunch([
  getStatusText("batch/v1", "CronJob", resolveStatusForCronJob),
  getStatusText("batch/v1beta1", "CronJob", resolveStatusForCronJob),
  getStatusText("apps/v1", "DaemonSet"),
  getStatusText("apps/v1", "Deployment"),
  getStatusText("batch/v1", "Job"),
  getStatusText("batch/v1beta1", "Job"),
  getStatusText("v1", "Pod", resolveStatusForPod),
  getStatusText("apps/v1", "ReplicaSet"),
  getStatusText("apps/v1", "StatefulSet"),
]);
