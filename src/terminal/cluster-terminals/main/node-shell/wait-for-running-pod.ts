import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { prefixedLoggerInjectable } from "#core/logging/contracts.ts";
import { delayInjectionToken, setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { createAbortError } from "#core/utilities/errors/errors.ts";
import { chainSignal } from "#core/utilities/events/abort.ts";
import { getPodInjectionToken, type Pod } from "#kube/kinds/pod/pod.ts";

/** Says why a pod does not run yet: nothing when it does not tell. */
export const describePodWaitingStatus = (pod: Pod): string => {
  const waiting = pod.getContainerStatuses().find(({ state }) => state?.waiting)?.state?.waiting;

  if (waiting?.reason) {
    return [waiting.reason, waiting.message].filter(Boolean).join(": ");
  }

  const unscheduled = pod
    .getConditions()
    .find(({ type, status }) => type === "PodScheduled" && status === "False");

  return unscheduled?.message ?? "";
};

export const waitForRunningPodInjectable = getInjectable({
  id: "wait-for-running-pod",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const logger = di.inject(prefixedLoggerInjectable, "WAIT-FOR-RUNNING-POD");
    const getPod = di.inject(getPodInjectionToken, clusterId);
    const delay = di.inject(delayInjectionToken);
    const setControlledTimeout = di.inject(setControlledTimeoutInjectionToken);

    return async (
      {
        name,
        namespace,
        timeoutMs = 120_000,
        pollIntervalMs = 1_000,
        onProgress,
      }: {
        readonly name: string;
        readonly namespace: string;
        readonly timeoutMs?: number;
        readonly pollIntervalMs?: number;
        readonly onProgress: (text: string) => void;
      },
      signal: AbortSignal,
    ): Promise<void> => {
      logger.debug(`waiting for ${name} in namespace ${namespace} to be running`);
      const waiting = new AbortController();
      chainSignal(waiting, signal);
      const stopTimer = setControlledTimeout(() => waiting.abort(), timeoutMs);
      let lastStatus = "";

      const checkSignals = () => {
        if (signal.aborted) {
          throw createAbortError();
        }

        if (waiting.signal.aborted) {
          logger.error(`aborting wait for ${name}, timing out after ${timeoutMs}ms`);
          const ending = lastStatus && ` (last status: ${lastStatus})`;
          throw new Error(`Pod ${name} creation timed out after ${timeoutMs}ms${ending}`);
        }
      };

      try {
        for (;;) {
          const pod = await getPod({ desc: { name, namespace }, init: { signal: waiting.signal } });
          checkSignals();

          if (pod.isOk) {
            const phase = pod.value.getStatusPhase();
            logger.info(`Pod ${name} found, phase: ${phase}`);

            if (phase === "Running") {
              return;
            }

            if (phase === "Failed") {
              throw new Error(`Failed to be created: ${pod.value.getReason() || "unknown reason"}`);
            }

            const status = describePodWaitingStatus(pod.value);

            if (status && status !== lastStatus) {
              lastStatus = status;
              onProgress(`Waiting for node shell pod: ${status}`);
            }
          } else {
            logger.warn(
              `Pod ${name} getting errored ${formatUnknownError(pod.error)}. Considered not found yet. continuing to poll...`,
            );
          }

          await delay(pollIntervalMs, waiting.signal);
          checkSignals();
        }
      } finally {
        stopTimer();
        waiting.abort();
      }
    };
  },
});
