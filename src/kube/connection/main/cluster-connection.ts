/*
 * Holds the one connection of each cluster and takes it from disconnected to connected and back.
 * ensure starts an attempt or joins the running one; establish runs it under the lock, and connect
 * starts the proxy, checks the status, then loads accessibility and identity. stop aborts whatever
 * runs, waits for the lock and resets the shared state. When the cluster denies access, an attempt
 * leaves a wait for a renewed login behind, which establishes the connection again.
 */
import { Mutex } from "es-toolkit";
import { runInAction } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { logInfoInjectionToken, logWarningInjectionToken } from "#core/logging/contracts.ts";
import { messageChannelSenderForInjectionToken } from "#core/messaging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { isAbortError } from "#core/utilities/errors/errors.ts";
import {
  clusterIsReplaced,
  clusterIsReplacedChannel,
  emitClusterConnectedInjectionToken,
} from "#kube/clusters/connecting/contracts.ts";
import {
  clusterAllowedNamespacesInjectionToken,
  clusterConnectionStatusInjectionToken,
} from "#kube/clusters/contracts.ts";
import { kubeAuthProxyServerInjectionToken } from "#kube/internal-proxy/main/contracts.ts";
import { checkStatusInjectable } from "./check-status.ts";
import { clusterIdentityInjectable } from "./cluster-identity.ts";
import {
  clusterConnectionInjectionToken,
  clusterConnectionUpdatesInjectionToken,
} from "./contracts.ts";
import { followDefinitionsInjectable } from "./follow-definitions.ts";
import { lookAfterClusterInjectable } from "./look-after-cluster.ts";
import { refreshAccessibilityInjectable } from "./refresh-accessibility.ts";
import { waitForRenewedLoginInjectable } from "./renewed-login.ts";
import { tellConnectionUpdateInjectable } from "./updates.ts";

/** From one disconnecting to the next. */
type Connection = {
  /**
   * Aborts the attempt, and also what goes on after it for as long as the cluster is connected.
   */
  readonly ending: AbortController;
  /** All who want the cluster connected wait for the same one. */
  attempt?: Promise<void>;
};

export const clusterConnectionInjectable = getInjectable({
  id: "cluster-connection",
  injectionToken: clusterConnectionInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, clusterId: string) => {
    const proxy = di.inject(kubeAuthProxyServerInjectionToken, clusterId);
    const status = di.inject(clusterConnectionStatusInjectionToken, clusterId);
    const allowedNamespaces = di.inject(clusterAllowedNamespacesInjectionToken, clusterId);
    const updates = di.inject(clusterConnectionUpdatesInjectionToken, clusterId);
    const tell = di.inject(tellConnectionUpdateInjectable, clusterId);
    const checkStatus = di.inject(checkStatusInjectable, clusterId);
    const refreshAccessibility = di.inject(refreshAccessibilityInjectable, clusterId);
    const { forget, accept } = di.inject(clusterIdentityInjectable, clusterId);
    const waitForRenewedLogin = di.inject(waitForRenewedLoginInjectable, clusterId);
    const followDefinitions = di.inject(followDefinitionsInjectable, clusterId);
    const lookAfterCluster = di.inject(lookAfterClusterInjectable, clusterId);
    const emitClusterConnected = di.inject(emitClusterConnectedInjectionToken);
    const tellOfReplacement = di.inject(messageChannelSenderForInjectionToken)(
      clusterIsReplacedChannel,
    );
    const logInfo = di.inject(logInfoInjectionToken);
    const logWarning = di.inject(logWarningInjectionToken);

    // Connecting and disconnecting wait for each other.
    const lock = new Mutex();
    let current: Connection = { ending: new AbortController() };
    let isConnected = false;
    /** For a login that the cluster takes. */
    let waiting = new AbortController();

    const fail = (message: string) =>
      runInAction(() => {
        status.set("error");
        tell("error", message);
      });

    /** Answers whether the cluster is connected now. */
    const connect = async (signal: AbortSignal): Promise<boolean> => {
      // The proxy is started only from "disconnected". An attempt after "access-denied" or
      // "offline" goes straight to the check, with the proxy that is there.
      if (status.get() === "disconnected") {
        runInAction(() => {
          tell("info", "Starting connection ...");
          status.set("connecting");
        });

        try {
          await proxy.restart(signal);
        } catch (error) {
          // An abort is no failure to show: the status is left alone, and stop sets it to
          // "disconnected" once it gets the lock.
          if (isAbortError(error)) {
            throw error;
          }

          const message = `Failed to start connection: ${formatUnknownError(error)}`;
          fail(message);
          throw new Error(message, { cause: error });
        }
      }

      tell("info", "Refreshing connection status ...");
      const found = await checkStatus(signal);

      if (found.reason) {
        tell("error", found.reason);
      }

      runInAction(() => status.set(found.status));

      if (found.status !== "access-granted") {
        // Resolves rather than throws, so whoever waits for ensure has to read the status to learn
        // of it.
        return false;
      }

      tell("info", "Refreshing cluster accessibility ...");

      try {
        // The identity is taken anew with each connection, and compared later for as long as the
        // signal lasts. leaveToOther is called if another cluster answers by then.
        await Promise.all([refreshAccessibility(signal), accept(signal, leaveToOther)]);
      } catch (error) {
        if (!isAbortError(error)) {
          // Replaces the "access-granted" set above. As connect throws, isConnected stays false,
          // and the next ensure tries again.
          fail(`Failed to refresh cluster accessibility: ${formatUnknownError(error)}`);
        }

        throw error;
      }

      emitClusterConnected(clusterId);
      // Neither is awaited, as both belong to the connection rather than the attempt. They get the
      // same signal, which stop aborts.
      void lookAfterCluster(signal);
      void followDefinitions(signal);

      return true;
    };

    /** Others renew it, such as the program of a cloud that the user has logged in to. */
    const connectWithRenewedLogin = async (signal: AbortSignal) => {
      waiting = new AbortController();

      if (await waitForRenewedLogin(AbortSignal.any([signal, waiting.signal]))) {
        // Nobody awaits this attempt, so its failure is caught and logged here. If access is
        // denied once more, establish starts the next wait.
        await establish(signal).catch((error) =>
          logWarning(`Could not connect cluster "${clusterId}" with a renewed login`, error),
        );
      }
    };

    const establish = async (signal: AbortSignal) => {
      await lock.acquire();
      // Any attempt ends the wait for a login, for else the two would go on side by side. A new
      // wait gets a new controller.
      waiting.abort();

      try {
        // Looked at only with the lock in hand: while this one queued, a stop may have aborted it
        // or another attempt may have connected.
        if (signal.aborted || isConnected) {
          return;
        }

        runInAction(() => updates.clear());
        // Also lifts the mark that another cluster has taken over, which would make expectSame
        // reject on the new connection.
        forget();
        logInfo("Ensuring cluster connection is active", { id: clusterId });
        isConnected = await connect(signal);
      } finally {
        lock.release();
      }

      // Comes after the release, because the renewed attempt needs the lock itself. It isn't
      // awaited, so ensure resolves without waiting for the user to log in.
      if (status.get() === "access-denied") {
        void connectWithRenewedLogin(signal);
      }
    };

    const stop = async () => {
      // Aborts before asking for the lock, which a running attempt holds until it ends. Otherwise
      // stop would have to sit through the whole attempt, even one that waits for a login.
      current.ending.abort();
      // An ensure that comes from now on gets an attempt of its own, with a signal that isn't
      // aborted, and queues behind this stop.
      current = { ending: new AbortController() };
      await lock.acquire();

      try {
        logInfo("disconnecting", { id: clusterId });
        await proxy.stop();
        isConnected = false;
        // One action, so observers never see a disconnected cluster with the namespaces of the
        // last connection.
        runInAction(() => {
          updates.clear();
          status.set("disconnected");
          allowedNamespaces.set(undefined);
        });
        logInfo("disconnected", { id: clusterId });
      } finally {
        lock.release();
      }
    };

    /** What is open for a cluster never goes on with another, unless the user connects that. */
    const leaveToOther = async () => {
      // Goes first, as stop clears the updates, and the reason told before it would be lost.
      await stop();
      tell("error", clusterIsReplaced);
      tellOfReplacement(clusterId);
    };

    return {
      ensure: (signal) => {
        // Kept in a variable, because stop may replace current before the attempt settles, and the
        // cleanup must not delete the attempt of the next connection.
        const connection = current;
        // Whoever calls during an attempt shares its promise and its outcome, and the signal of
        // the first caller. Once it has settled, the next call starts anew, and returns early if
        // the cluster is connected.
        connection.attempt ??= establish(
          AbortSignal.any([signal, connection.ending.signal]),
        ).finally(() => {
          delete connection.attempt;
        });

        return connection.attempt;
      },

      stop,
    };
  },
});
