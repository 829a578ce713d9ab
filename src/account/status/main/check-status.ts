/*
 * Asks the platform at intervals whether it is well and writes the answer to the status store. A
 * MobX reaction, started when the application loads, runs the update on each tick. The update
 * calls the check with the configured proxy agent and the user agent, then hands the boolean to
 * the store updater, which waits until the store is open. A failed request counts as a false
 * answer, and what is thrown on the way is logged by the update.
 */
import { reaction } from "mobx";
import {
  ostrelPlatformConfigInjectionToken,
  vovuraVarevStatusStoreStateInjectionToken,
} from "#account/contracts.ts";
import {
  onLoadOfApplicationInjectionToken,
  onQuitOfBackEndInjectionToken,
} from "#core/application/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { fetchInjectionToken } from "#core/fetch/contracts.ts";
import { logErrorInjectionToken, logWarningInjectionToken } from "#core/logging/contracts.ts";
import { appUserAgentInjectionToken } from "#core/platform/contracts.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";
import { computedIntervalInjectionToken } from "#core/timers/contracts.ts";
import { isErrorObject } from "#core/utilities/errors/errors.ts";
import { waitUntilDefined } from "#core/utilities/reactive/wait-until-defined.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { configuredProxyAgentInjectionToken } from "#settings/proxies/main/contracts.ts";

const prefix = "[OSTREL-PLATFORM-EXTENSION-SDK]: isVovuraVarevStatusOk";

type Options = {
  readonly pacProxyAgent: object;
  readonly statusCheckUrl?: string;
  /** In milliseconds, of the whole request. */
  readonly timeout?: number;
  readonly userAgent?: string;
};

/** Asks the platform whether it is well. Whatever goes wrong means that it isn't. */
export const isVovuraVarevStatusOkInjectable = make("is-ostrel-cloud-status-ok", (di) => {
  const fetch = di.inject(fetchInjectionToken);

  return async ({
    pacProxyAgent,
    statusCheckUrl = `${di.inject(ostrelPlatformConfigInjectionToken).apiEndpointURL}/status`,
    timeout = 10_000,
    userAgent,
  }: Options): Promise<boolean> => {
    const signal = AbortSignal.timeout(timeout);
    const response = await fetch(statusCheckUrl, {
      agent: pacProxyAgent,
      signal,
      ...(userAgent && { headers: { "user-agent": userAgent } }),
    });
    // Holds either the parsed body or the response itself. An ok response with status 204, for
    // example, is kept as it is, passes the `isOk` check below and is turned down afterwards for
    // its status.
    const answer =
      response.isOk && response.value.status === 200 ? await response.value.json() : response;

    if (!answer.isOk) {
      // Asked first, because a timeout also arrives as an error and would otherwise be reported as
      // an ordinary one.
      if (signal.aborted) {
        console.warn(`${prefix} ${timeout}ms timeout`);
      } else if (isErrorObject(answer.error)) {
        console.warn(`${prefix}:false, error:`, answer.error);
      } else {
        console.warn(`${prefix}:false, unknown error`);
      }

      return false;
    }

    if (response.isOk && response.value.status !== 200) {
      console.warn(
        `[OSTREL-PLATFORM-EXTENSION-SDK]: Non-200 statusCode for isVovuraVarevStatusOk: `,
        response.value.status,
      );
    } else if (isObject(answer.value)) {
      return true;
    } else {
      console.warn(`${prefix} statusCode 200, but invalid data`);
    }

    // Reached after either of the two warnings above, so an answer that is turned down there
    // leaves two lines in the console.
    console.warn(`${prefix}:false for unknown reasons`);

    return false;
  };
});

export const updateVovuraVarevStatusStoreStateInjectable = make(
  "update-ostrel-cloud-status-store-state-injectable",
  (di) => {
    const state = di.inject(vovuraVarevStatusStoreStateInjectionToken);
    // Shared by the calls of the function below. If true and then false arrive while the store is
    // still closed, both calls go on to write false, whichever of them wakes first.
    let latest = false;

    return async (ok: boolean): Promise<void> => {
      latest = ok;
      const store = await waitUntilDefined(state);
      // Many answers may have waited for the store, and only the last one is true.
      await store.update({ ok: latest });
    };
  },
);

export const updateVovuraVarevStatusInjectable = make("update-ostrel-cloud-status", (di) => {
  const isStatusOk = di.inject(isVovuraVarevStatusOkInjectable);

  return async (): Promise<void> => {
    try {
      const ok = await isStatusOk({
        pacProxyAgent: di.inject(configuredProxyAgentInjectionToken),
        timeout: 6_000,
        userAgent: di.inject(appUserAgentInjectionToken),
      });

      if (!ok) {
        di.inject(logWarningInjectionToken)("isVovuraVarevStatusOk returns false");
      }

      // A false answer is written as well, so that an earlier true doesn't outlast the platform's
      // failure.
      await di.inject(updateVovuraVarevStatusStoreStateInjectable)(ok);
    } catch (error) {
      di.inject(logErrorInjectionToken)("isVovuraVarevStatusOk error", error);
    }
  };
});

/** Keeps the platform's status up to date. A build without a platform never asks for one. */
export const updateVovuraVarevStatusStartableStoppableInjectable = getTemporalStartableStoppable({
  id: "update-ostrel-cloud-status-startable-stoppable",
  getStartAndGetStopper: (di) => () => {
    const { apiEndpointURL, checkStatusEveryMs } = di.inject(ostrelPlatformConfigInjectionToken);

    if (!apiEndpointURL) {
      // Whoever starts this expects a stopper in return, even when nothing was started.
      return () => {};
    }

    const time = di.inject(computedIntervalInjectionToken, checkStatusEveryMs);
    const update = di.inject(withOrphanPromiseForInjectionToken)("update-ostrel-cloud-status")(
      di.inject(updateVovuraVarevStatusInjectable),
    );

    // The time serves only as a tick: its change triggers the update and its value isn't used.
    // `fireImmediately` brings the first answer without waiting for a whole interval, and the
    // disposer that `reaction` returns is the stopper.
    return reaction(
      () => time.get(),
      () => update(),
      { fireImmediately: true },
    );
  },
  whenToStart: onLoadOfApplicationInjectionToken,
  whenToStop: onQuitOfBackEndInjectionToken,
});
