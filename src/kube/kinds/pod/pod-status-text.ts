import { sumBy } from "es-toolkit";
import type {
  Container,
  ContainerStateTerminated,
  ContainerStatus,
  PodCondition,
  PodStatus,
} from "kubernetes-types/core/v1.d.ts";

/** What is read of a pod. Its class is found by this text, and so can't be imported here. */
type PodToRead = {
  readonly metadata: { readonly deletionTimestamp?: string | undefined };
  readonly status?: PodStatus | undefined;
  readonly getInitContainers: () => readonly Container[];
  readonly getConditions: () => readonly PodCondition[];
  readonly getStatusPhase: () => string | undefined;
  readonly getReason: () => string;
};

const getEnd = ({ reason, signal, exitCode }: ContainerStateTerminated) =>
  reason || (signal ? `Signal:${signal}` : `ExitCode:${exitCode}`);

/** Why a container holds its pod up, if it does. */
const getReason = ({ state }: ContainerStatus) =>
  state?.waiting?.reason || (state?.terminated && getEnd(state.terminated));

/** Tells of init containers by their names whether they go on running beside the others. */
const getSidecarTest = (pod: PodToRead) => {
  const containers: readonly (Container & { readonly restartPolicy?: string })[] =
    pod.getInitContainers();

  return (name: string) =>
    containers.find((container) => container.name === name)?.restartPolicy === "Always";
};

const holds = (pod: PodToRead, condition: string) =>
  pod.getConditions().some(({ type, status }) => type === condition && status === "True");

const getInitReason = (pod: PodToRead) => {
  if (holds(pod, "Initialized")) {
    return undefined;
  }

  const containers = pod.getInitContainers();
  const isSidecar = getSidecarTest(pod);
  const statuses = pod.status?.initContainerStatuses ?? [];
  const index = statuses.findIndex(
    ({ name, state, started }) =>
      state?.terminated?.exitCode !== 0 && !(isSidecar(name) && started),
  );
  const current = statuses[index];

  if (!current) {
    return undefined;
  }

  const reason = getReason(current);

  return reason && reason !== "PodInitializing"
    ? `Init:${reason}`
    : `Init:${index}/${containers.length}`;
};

/** The word that `kubectl get pods` has for the state of a pod: "Running", "CrashLoopBackOff", "Init:0/1" */
export const getPodStatusText = (pod: PodToRead): string => {
  const isGated = pod.getConditions().some(({ reason }) => reason === "SchedulingGated");
  const phase = isGated ? "SchedulingGated" : pod.getStatusPhase() || "Pending";

  if (pod.metadata.deletionTimestamp && phase !== "Succeeded" && phase !== "Failed") {
    return pod.getReason() === "NodeLost" ? "Unknown" : "Terminating";
  }

  const initReason = getInitReason(pod);

  if (initReason) {
    return initReason;
  }

  const statuses = pod.status?.containerStatuses ?? [];
  const reason = statuses.map(getReason).find(Boolean) || pod.getReason() || phase;

  if (reason === "Completed" && statuses.some(({ ready, state }) => ready && state?.running)) {
    return holds(pod, "Ready") ? "Running" : "NotReady";
  }

  return reason;
};

/** How often containers of a pod were started anew. What prepares it counts only until it is prepared. */
export const countRestarts = (pod: PodToRead): number => {
  const { initContainerStatuses = [], containerStatuses = [] } = pod.status ?? {};
  const isSidecar = getSidecarTest(pod);
  const counted = getInitReason(pod)
    ? initContainerStatuses
    : [...initContainerStatuses.filter(({ name }) => isSidecar(name)), ...containerStatuses];

  return sumBy(counted, ({ restartCount }) => restartCount);
};
