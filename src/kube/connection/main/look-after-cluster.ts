import { isEqual } from "es-toolkit";
import { observable, runInAction, when } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { isForTooLargeAnswer } from "#kube/api/read-answer.ts";
import { clusterConnectionStatusInjectionToken } from "#kube/clusters/contracts.ts";
import { clusterAccessibleNamespacesPreferencesInjectionToken } from "#kube/clusters/preferences/contracts.ts";
import { kubeAuthProxyServerInjectionToken } from "#kube/internal-proxy/main/contracts.ts";
import { checkStatusInjectable, type StatusCheck } from "./check-status.ts";
import { clusterIdentityInjectable } from "./cluster-identity.ts";
import { refreshAccessibilityInjectable } from "./refresh-accessibility.ts";
import { refreshMetadataInjectable } from "./refresh-metadata.ts";
import { waitForRenewedLoginInjectable } from "./renewed-login.ts";
import { longestSilence, takePulseInjectable } from "./take-pulse.ts";
import { tellConnectionUpdateInjectable } from "./updates.ts";
import { userIsPresentInjectable } from "./user-presence.ts";

const pauseWhileConnected = 60_000;

/** A cluster is given up after two silences. So users know within 20 s that it is gone. */
const pauseBetweenPulses = 7_000;

/** While the user is elsewhere, or watches tell that the cluster lives. New kinds are found by pulses, too. */
const longestPauseBetweenPulses = 10_000;
const shortestPause = 5_000;
const longestPause = 15_000;

/** Each time, it may ask the user to log in somewhere. */
const longestPauseWithoutAccess = 300_000;

/** Follows what a connected cluster serves, and whether it can be reached, until the signal aborts. */
export const lookAfterClusterInjectable = getInjectable({
  id: "look-after-cluster",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const status = di.inject(clusterConnectionStatusInjectionToken, clusterId);
    const checkStatus = di.inject(checkStatusInjectable, clusterId);
    const refreshAccessibility = di.inject(refreshAccessibilityInjectable, clusterId);
    const refreshMetadata = di.inject(refreshMetadataInjectable, clusterId);
    const { expectSame } = di.inject(clusterIdentityInjectable, clusterId);
    const chosenNamespaces = di.inject(
      clusterAccessibleNamespacesPreferencesInjectionToken,
      clusterId,
    );
    const { getLastSignOfLife } = di.inject(kubeAuthProxyServerInjectionToken, clusterId);
    const waitForRenewedLogin = di.inject(waitForRenewedLoginInjectable, clusterId);
    const userIsPresent = di.inject(userIsPresentInjectable);
    const takePulse = di.inject(takePulseInjectable, clusterId);
    const tell = di.inject(tellConnectionUpdateInjectable, clusterId);
    const delay = di.inject(delayInjectionToken);
    const logWarning = di.inject(logWarningInjectionToken);

    return async (signal: AbortSignal): Promise<void> => {
      let failures = 0;
      let isDenied = false;
      let isTooLarge = false;
      let namespaces = [...chosenNamespaces];

      /**
       * Until the time is over, or the user names other namespaces that he has access to. Tells whether the time is
       * over.
       */
      const wait = async (pause: number, isOver = () => false) => {
        const changed = new AbortController();
        const hasChanged = () => !isEqual([...chosenNamespaces], namespaces);
        const stopFollowing = when(
          () => hasChanged() || isOver(),
          () => changed.abort(),
        );
        await delay(pause, AbortSignal.any([signal, changed.signal]));
        stopFollowing();

        return !signal.aborted && !hasChanged();
      };

      /** Until the user may have another login, or it is time to ask him for one. */
      const waitForLogin = async (pause: number) => {
        const ending = new AbortController();
        const isRenewed = observable.box(false);
        void waitForRenewedLogin(AbortSignal.any([signal, ending.signal])).then((its) =>
          runInAction(() => isRenewed.set(its)),
        );
        await wait(pause, () => isRenewed.get());
        ending.abort();
      };

      /** Until it is time for a sign of life. Tells whether it is. */
      const waitForPulse = async () => {
        const begin = Date.now();

        while (true) {
          const isPresent = userIsPresent.get();
          const soonest = Math.max(begin, getLastSignOfLife()) + pauseBetweenPulses;
          const latest = begin + longestPauseBetweenPulses;
          const pause = (isPresent ? Math.min(soonest, latest) : latest) - Date.now();

          if (pause <= 0) {
            return true;
          }

          if (!(await wait(pause, () => !isPresent && userIsPresent.get()))) {
            return false;
          }

          if (!isPresent && userIsPresent.get()) {
            return true;
          }
        }
      };

      /** Until there may be something new about a connected cluster. */
      const waitForNews = async () => {
        for (const end = Date.now() + pauseWhileConnected; Date.now() < end; ) {
          if (!(await waitForPulse())) {
            return;
          }

          const pulse = await takePulse(signal);

          if (pulse !== "same") {
            failures = pulse === "silent" ? 1 : 0;

            return;
          }
        }
      };

      /** Rejects only when all ends. */
      const check = async (): Promise<StatusCheck> => {
        try {
          return await checkStatus(AbortSignal.any([signal, AbortSignal.timeout(longestSilence)]));
        } catch {
          signal.throwIfAborted();

          return { status: "offline", reason: "The cluster does not answer" };
        }
      };

      /** Asks for all that is to be known, unless the cluster falls silent: it would never answer then. */
      const refresh = async (ask: (signal: AbortSignal) => Promise<void>): Promise<void> => {
        const ending = new AbortController();
        const either = AbortSignal.any([signal, ending.signal]);
        const refreshed = ask(either).finally(() => ending.abort());
        refreshed.catch(noop);

        while (!either.aborted) {
          await delay(pauseBetweenPulses, either);

          if (!either.aborted && (await takePulse(signal)) === "silent") {
            ending.abort();
            failures = 1;

            return look();
          }
        }

        return refreshed;
      };

      const look = async () => {
        namespaces = [...chosenNamespaces];
        const found = await (status.get() === "access-granted" ? check() : checkStatus(signal));

        // Else windows would go on with another that has taken over.
        if (found.status === "access-granted") {
          await expectSame(AbortSignal.any([signal, AbortSignal.timeout(longestSilence)]));
        }

        failures = found.status === "access-granted" ? 0 : failures + 1;
        isDenied = found.status === "access-denied";

        // One failure may be a matter of a moment.
        if (failures !== 1) {
          runInAction(() => {
            if (found.reason) {
              tell("error", found.reason);
            }

            status.set(found.status);
          });
        }

        if (failures === 0 && !isTooLarge) {
          await refresh(refreshAccessibility);
        }
      };

      await refresh(refreshMetadata);

      while (!signal.aborted) {
        const longest = isDenied ? longestPauseWithoutAccess : longestPause;
        const pause = Math.min(shortestPause * 2 ** (failures - 1), longest);
        const waitAfterFailure = isDenied ? waitForLogin : wait;

        try {
          await (failures ? waitAfterFailure(pause) : waitForNews());
          await look();
        } catch (error) {
          isTooLarge = isForTooLargeAnswer(error);

          if (!signal.aborted) {
            logWarning(`Could not refresh what cluster "${clusterId}" serves`, error);
          }
        }
      }
    };
  },
});
