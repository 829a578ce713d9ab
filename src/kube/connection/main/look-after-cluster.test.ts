/*
 * Runs the real loop that looks after a cluster, together with the real status check and pulse,
 * against a cluster simulated by a few variables. Time is faked, so minutes and hours pass at
 * once. The start function registers the injectables, replaces those that would reach outside,
 * begins the loop and returns switches for the cluster's behaviour. Both tests first let the
 * cluster fall silent during a refresh, then change its answers and watch the status.
 */
import { observable } from "mobx";
import { expect, it, onTestFinished, vi } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import { onAbort } from "#core/utilities/events/abort.ts";
import { createObservableSet } from "#core/utilities/reactive/observable-set.ts";
import { noop } from "#core/utilities/values/defined.ts";
import {
  type ClusterConnectionStatus,
  clusterConnectionStatusInjectionToken,
} from "#kube/clusters/contracts.ts";
import { clusterAccessibleNamespacesPreferencesInjectionToken } from "#kube/clusters/preferences/contracts.ts";
import { fetchFromClusterInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { kubeAuthProxyServerInjectionToken } from "#kube/internal-proxy/main/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import { checkStatusInjectable } from "./check-status.ts";
import { clusterIdentityInjectable } from "./cluster-identity.ts";
import { lookAfterClusterInjectable } from "./look-after-cluster.ts";
import { refreshAccessibilityInjectable } from "./refresh-accessibility.ts";
import { refreshMetadataInjectable } from "./refresh-metadata.ts";
import { waitForRenewedLoginInjectable } from "./renewed-login.ts";
import { takePulseInjectable } from "./take-pulse.ts";
import { clusterConnectionUpdatesInjectable, tellConnectionUpdateInjectable } from "./updates.ts";
import { userIsPresentInjectable } from "./user-presence.ts";

/** Looks after a cluster that falls silent while it is asked for more, and answers later requests once it is back. */
const start = () => {
  vi.useFakeTimers();
  const ending = new AbortController();
  // Ends the loop before real timers return, as it would otherwise go on after the test.
  onTestFinished(() => {
    ending.abort();
    vi.useRealTimers();
  });
  // They follow the clock of the test.
  vi.spyOn(AbortSignal, "timeout").mockImplementation((milliseconds) => {
    const controller = new AbortController();
    setTimeout(() => controller.abort(), milliseconds);

    return controller.signal;
  });

  // Read anew at each request, so a switch takes effect from the next request on, not for one
  // already under way.
  let isSilent = false;
  let answer = 200;
  let renewal = Promise.withResolvers<boolean>();
  const status = observable.box<ClusterConnectionStatus>("access-granted");
  // Settles only through its signal, like a connection that hangs.
  const neverAnswer = (signal: AbortSignal) =>
    new Promise<never>((_, reject) => onAbort(signal, () => reject(signal.reason)));

  const di = createContainer("main");
  di.register(
    lookAfterClusterInjectable,
    checkStatusInjectable,
    takePulseInjectable,
    tellConnectionUpdateInjectable,
    clusterConnectionUpdatesInjectable,
    refreshAccessibilityInjectable,
    refreshMetadataInjectable,
    userIsPresentInjectable,
    clusterIdentityInjectable,
    waitForRenewedLoginInjectable,
  );
  substitute(di, clusterConnectionStatusInjectionToken, status);
  substitute(
    di,
    clusterAccessibleNamespacesPreferencesInjectionToken,
    createObservableSet<string>(),
  );
  substitute(di, logWarningInjectionToken, noop);
  substitute(di, userIsPresentInjectable, observable.box(true));
  // With 0 as the last sign of life, a pulse is due 7 s after the wait for it began, as no watch
  // puts it off.
  substitute(di, kubeAuthProxyServerInjectionToken, { getLastSignOfLife: () => 0 } as never);
  // Resolves on an abort instead of rejecting. The loop counts on that and looks at its signals
  // after each delay.
  substitute(
    di,
    delayInjectionToken,
    (milliseconds, signal) =>
      new Promise((resolve) => {
        setTimeout(resolve, milliseconds);
        signal && onAbort(signal, resolve);
      }),
  );
  // Each request needs a Response of its own, as a body can be read only once.
  substitute(di, fetchFromClusterInjectionToken, async (_path, init) =>
    isSilent ? neverAnswer(init?.signal as AbortSignal) : new Response("{}", { status: answer }),
  );
  substitute(di, waitForRenewedLoginInjectable, async () => renewal.promise);
  substitute(di, refreshMetadataInjectable, async () => {});
  substitute(di, clusterIdentityInjectable, { expectSame: async () => {} } as never);
  // The silence begins in the middle of this refresh, which then never ends by itself. Only a
  // pulse taken beside it can find that out.
  substitute(di, refreshAccessibilityInjectable, async (signal) => {
    isSilent = true;
    await neverAnswer(signal);
  });
  void di.inject(lookAfterClusterInjectable, "prod")(ending.signal);

  return {
    status,
    updates: di.inject(clusterConnectionUpdatesInjectable, "prod"),
    hasFallenSilent: () => isSilent,
    answerAgain: (status = 200) => {
      isSilent = false;
      answer = status;
    },
    // The answer changes first, so the check that the renewal sets off already succeeds. The new
    // promise then keeps later waits pending until the next renewal.
    renewLogin: () => {
      answer = 200;
      renewal.resolve(true);
      renewal = Promise.withResolvers();
    },
  };
};

it("tells within 20 s that a cluster has fallen silent, whatever it was asked for, and that it is back", async () => {
  const { status, updates, hasFallenSilent, answerAgain } = start();

  // Steps of one second stop close to the moment of silence, so the 20 s below count from there.
  while (!hasFallenSilent()) {
    await vi.advanceTimersByTimeAsync(1_000);
  }

  // The pulse goes out after 7 s. Its silence is the first failure, and the unanswered check after
  // it is the second, which sets the status.
  await vi.advanceTimersByTimeAsync(20_000);
  expect(status.get()).toBe("offline");
  expect(updates.at(-1)?.message).toBe("The cluster does not answer");

  // By now, a request is on its way that will never be answered.
  await vi.advanceTimersByTimeAsync(20_000);
  // The hanging request is not answered by this. The status returns only if that request is given
  // up and another one follows.
  answerAgain();
  await vi.advanceTimersByTimeAsync(20_000);
  expect(status.get()).toBe("access-granted");
});

it("tries a renewed login at once, however long the cluster has refused the one before", async () => {
  const { status, answerAgain, renewLogin, hasFallenSilent } = start();

  while (!hasFallenSilent()) {
    await vi.advanceTimersByTimeAsync(1_000);
  }

  // Refusals follow from here. Their pauses double from 5 s up to 300 s, so after an hour the next
  // try by time alone may be minutes away, and success within a second shows that the renewal
  // ended the wait.
  await vi.advanceTimersByTimeAsync(20_000);
  answerAgain(401);
  await vi.advanceTimersByTimeAsync(3_600_000);
  expect(status.get()).toBe("access-denied");

  renewLogin();
  await vi.advanceTimersByTimeAsync(1_000);
  expect(status.get()).toBe("access-granted");
});
