/*
 * Plays the kubelet: containers are not really started, but pass through timed status changes and
 * events. A new pod is first placed by the scheduler, then each of its containers runs in a loop
 * of its own, side by side with the others. Each status change goes through `describePod`, which
 * works out phase and conditions from all containers together. A loop stops when `wait` tells that
 * the cluster is over, or when a status can no longer be written because the pod is gone.
 */
import { randomUUID } from "node:crypto";
import { getNow } from "../objects.ts";
import type { Change, StoredObject } from "../store.ts";
import { readCommand } from "./commands.ts";
import { type Life, type Status, withConditions } from "./life.ts";
import { createScheduler } from "./scheduler.ts";

// Long enough to be seen, short enough for tests.
const stepDuration = 150;
const firstBackOff = 10_000;
const longestBackOff = 300_000;

type Container = { readonly name: string; readonly image: string } & Parameters<
  typeof readCommand
>[0];

/** Whether a pod has still to run, or runs. */
export const isActive = ({ metadata, status }: StoredObject) =>
  !metadata.deletionTimestamp && !["Succeeded", "Failed"].includes(status.phase);

/**
 * Gives undefined, not false, for a pod without conditions, so wrap it in `Boolean` before
 * comparing.
 */
export const isReady = ({ status }: StoredObject) =>
  status.conditions?.some((one: Status) => one.type === "Ready" && one.status === "True");

const getPhase = (restartPolicy: string, containers: readonly Status[]) => {
  // Containers that run or wait have no exit code and give undefined, which is not above 0 and so
  // does not count as failed.
  const codes = containers.map(({ state }) => state.terminated?.exitCode);
  const hasFailed = codes.some((code) => code > 0);
  // Under "Always" a pod is never over. Exit codes 0 and 1 end a "Never" pod as "Failed", whereas
  // under "OnFailure" the pod stays "Running", since the second container starts again.
  const isOver =
    codes.every((code) => code !== undefined) &&
    (restartPolicy === "Never" || (restartPolicy === "OnFailure" && !hasFailed));

  if (isOver) {
    return hasFailed ? "Failed" : "Succeeded";
  }

  // A container that waits after a crash has an earlier end in `lastState`, so the pod stays
  // "Running". Only one that has not run yet makes it "Pending".
  return containers.some(({ state, lastState }) => state.waiting && !lastState.terminated)
    ? "Pending"
    : "Running";
};

const describePod = (pod: StoredObject, containerStatuses: readonly Status[]): StoredObject => {
  const phase = getPhase(pod.spec.restartPolicy, containerStatuses);
  const unready = containerStatuses.filter(({ ready }) => !ready).map(({ name }) => name);
  const endings: Readonly<Record<string, string>> = {
    Succeeded: "PodCompleted",
    Failed: "PodFailed",
  };
  const reason = endings[phase] ?? "ContainersNotReady";
  const message = `containers with unready status: [${unready.join(" ")}]`;
  // Shared by "Ready" and "ContainersReady". A ready pod gets neither reason nor message, which
  // also clears those from before.
  const readiness =
    unready.length === 0 ? { status: "True" } : { status: "False", reason, message };

  return {
    ...pod,
    status: {
      ...pod.status,
      phase,
      conditions: withConditions(
        pod.status.conditions,
        { type: "Initialized", status: "True" },
        { type: "Ready", ...readiness },
        { type: "ContainersReady", ...readiness },
      ),
      containerStatuses,
    },
  };
};

/** Runs the containers of new pods, and ends them. */
export const createPods = (life: Life) => {
  const { store, wait, change, report } = life;
  const place = createScheduler(life);

  const runContainer = async (pod: StoredObject, container: Container) => {
    const { name, image } = container;
    const { restartPolicy, nodeName } = pod.spec;
    // Without an end the container runs until its pod goes away.
    const end = readCommand(container)?.end;

    const tell = (reason: string, message: string, type: "Normal" | "Warning" = "Normal") =>
      report(
        { collection: "/pods", object: pod },
        {
          reason,
          message,
          type,
          component: "kubelet",
          host: nodeName,
          fieldPath: `spec.containers{${name}}`,
        },
      );

    /** Answers whether the pod is still there. */
    const setStatus = (getChanged: (status: Status) => Status) =>
      change("/pods", pod, (current) =>
        describePod(
          current,
          current.status.containerStatuses.map((status: Status) =>
            status.name === name ? { ...status, ...getChanged(status) } : status,
          ),
        ),
      ) !== undefined;

    // The name of the image decides: one that contains "missing" cannot be pulled. Such a
    // container never starts, so the pod stays "Pending", and the pull is not tried again.
    if (image.includes("missing")) {
      tell("Failed", `Failed to pull image "${image}": not found`, "Warning");
      setStatus(() => ({ state: { waiting: { reason: "ErrImagePull", message: "not found" } } }));

      if (await wait(firstBackOff)) {
        tell("BackOff", `Back-off pulling image "${image}"`, "Warning");
        setStatus(() => ({
          state: {
            waiting: {
              reason: "ImagePullBackOff",
              message: `Back-off pulling image "${image}": ErrImagePull: not found`,
            },
          },
        }));
      }

      return;
    }

    // One turn is one run of the container. The pauses between runs are 10, 20, 40, 80 and 160
    // seconds, then 300 each time, because 320 is over the limit. The loop has no condition and is
    // left only by its returns.
    for (let backOff = firstBackOff; ; backOff = Math.min(2 * backOff, longestBackOff)) {
      const containerID = `containerd://${randomUUID().replaceAll("-", "")}`;
      const startedAt = getNow();
      tell("Pulled", `Container image "${image}" already present on machine`);
      tell("Created", "Container created");
      tell("Started", "Container started");
      // After a crash `lastState.terminated` is set, so the second run counts as restart 1 and the
      // third as 2. The first run finds it empty and stays at 0.
      const isThere = setStatus(({ state, lastState, restartCount }) => ({
        ready: true,
        started: true,
        containerID,
        imageID: image,
        restartCount: restartCount + (lastState.terminated ? 1 : 0),
        state: { running: { startedAt } },
        lastState: state.terminated ? state : lastState,
      }));

      if (!isThere || !end || !(await wait(end.seconds * 1_000))) {
        return;
      }

      const { exitCode } = end;
      const terminated = {
        exitCode,
        reason: exitCode ? "Error" : "Completed",
        startedAt,
        finishedAt: getNow(),
        containerID,
      };
      const isRestarted =
        restartPolicy === "Always" || (restartPolicy === "OnFailure" && exitCode > 0);
      // The end is visible for one step before the back-off takes its place, so that who watches
      // can see the "terminated" state.
      setStatus(() => ({ ready: false, started: false, state: { terminated } }));

      if (!isRestarted || !(await wait(stepDuration))) {
        return;
      }

      const place = `container=${name} pod=${pod.metadata.name}_${pod.metadata.namespace}(${pod.metadata.uid})`;
      tell(
        "BackOff",
        `Back-off restarting failed container ${name} in pod ${pod.metadata.name}_${pod.metadata.namespace}(${pod.metadata.uid})`,
        "Warning",
      );
      // Moves the end to `lastState`. Both the phase and the next restart count rely on finding it
      // there.
      const isWaiting = setStatus(() => ({
        state: {
          waiting: {
            reason: "CrashLoopBackOff",
            message: `back-off ${backOff / 1_000}s restarting failed ${place}`,
          },
        },
        lastState: { terminated },
      }));

      if (!isWaiting || !(await wait(backOff))) {
        return;
      }
    }
  };

  const run = async (pod: StoredObject) => {
    // Pods that ask for another scheduler are left alone entirely.
    if (pod.spec.schedulerName !== "default-scheduler" || !(await wait(stepDuration))) {
      return;
    }

    const placed = await place(pod);

    // Nothing is placed if the pod vanished meanwhile or its node has no status.
    if (placed && (await wait(stepDuration))) {
      await Promise.all(
        placed.spec.containers.map((container: Container) => runContainer(placed, container)),
      );
    }
  };

  const end = async (pod: StoredObject) => {
    report(
      { collection: "/pods", object: pod },
      {
        reason: "Killing",
        message: "Stopping container",
        component: "kubelet",
        host: pod.spec.nodeName,
      },
    );

    if (await wait(stepDuration)) {
      // Looks again after the wait, as the pod may be gone or its finalizers changed. A pod with
      // finalizers stays, and its next change, such as the removal of the last one, leads back
      // here.
      const current = life.refresh("/pods", pod);

      if (current && !current.metadata.finalizers?.length) {
        // Goes straight to the store, because `life.remove` skips objects that are already marked
        // for deletion.
        store.remove("/pods", current);
      }
    }
  };

  // The promise lasts as long as the containers of the pod run, so whoever has other pods to serve
  // must not await it.
  return async ({ type, object }: Change) => {
    if (type === "ADDED") {
      await run(object);
    } else if (type === "MODIFIED" && object.metadata.deletionTimestamp) {
      await end(object);
    }
  };
};
