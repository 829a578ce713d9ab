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

const getInitReason = (pod: PodToRead) => {
  const containers = pod.getInitContainers();
  const isSidecar = (name: string) =>
    (
      containers.find((container) => container.name === name) as
        | { readonly restartPolicy?: string }
        | undefined
    )?.restartPolicy === "Always";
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
  const holds = (condition: string) =>
    pod.getConditions().some(({ type, status }) => type === condition && status === "True");
  const phase = pod.getStatusPhase() || "Pending";

  if (pod.metadata.deletionTimestamp && phase !== "Succeeded" && phase !== "Failed") {
    return pod.getReason() === "NodeLost" ? "Unknown" : "Terminating";
  }

  const initReason = holds("Initialized") ? undefined : getInitReason(pod);

  if (initReason) {
    return initReason;
  }

  const statuses = pod.status?.containerStatuses ?? [];
  const reason = statuses.map(getReason).find(Boolean) || pod.getReason() || phase;

  if (reason === "Completed" && statuses.some(({ ready, state }) => ready && state?.running)) {
    return holds("Ready") ? "Running" : "NotReady";
  }

  return reason;
};
