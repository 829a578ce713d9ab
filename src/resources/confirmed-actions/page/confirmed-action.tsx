/*
 * Runs an action on an object once the user has agreed, and reports it while it lasts and if it
 * fails. The order is: confirm, forget the earlier failure, start the delayed message, run, end
 * the message, then log and show a failure. The delayed message is a service of its own, which the
 * runner gets by injection.
 */
import { provide } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import {
  createPassingFailures,
  showErrorNotificationInjectionToken,
  showInfoNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { disposer } from "#core/utilities/events/disposer.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { confirmInjectionToken } from "#ui/components/modals/confirm-dialog-state.ts";
import { P } from "#ui/elements/elements.ts";
import { runConfirmedActionInjectionToken, tellWhileUnderWayInjectionToken } from "../contracts.ts";

/** In milliseconds. What takes longer is told to be under way. */
const patience = 700;

export const tellWhileUnderWayInjectable = provide(tellWhileUnderWayInjectionToken, (di) => {
  const setControlledTimeout = di.inject(setControlledTimeoutInjectionToken);

  return (action) => {
    // Filled only when the timer fires, so the list has to be read at the time of ending, not
    // before.
    const closers: Disposer[] = [];
    const cancel = setControlledTimeout(() => {
      for (const showInfo of di.injectMany(showInfoNotificationInjectionToken)) {
        closers.push(showInfo(<P>Under way: {action}</P>, { timeout: 0 }));
      }
    }, patience);

    // An action that ends after 300 ms cancels the timer and shows nothing. One that takes 2000 ms
    // has had its messages since 700 ms, and they are closed here.
    return disposer(cancel, () => closers.forEach((close) => void close()));
  };
});

export const runConfirmedActionInjectable = provide(runConfirmedActionInjectionToken, (di) => {
  const confirm = di.inject(confirmInjectionToken);
  // Shared by the runs, so that a new attempt can take back the failure of the one before.
  const failures = createPassingFailures(di.inject(showErrorNotificationInjectionToken));
  const logWarning = di.inject(logWarningInjectionToken);
  const tellWhileUnderWay = di.inject(tellWhileUnderWayInjectionToken);

  return async ({
    clusterId,
    object,
    question,
    labelOk,
    isDestructive,
    run,
    failure: { action, name, ending = ":" },
  }) => {
    const isConfirmed = await confirm({
      labelOk,
      message: () => <P>{question()}</P>,
      place: {
        namespaces: [object.getNs()],
        clusterId,
        cluster: di.inject(clusterDisplayNameInjectionToken, clusterId).get(),
      },
      ...(isDestructive && { className: "warning" }),
    });

    if (!isConfirmed) {
      return false;
    }

    // Cluster, object and action together make the key, so a new attempt to restart an object does
    // not forget that deleting it failed.
    const key = `${clusterId} ${object.selfLink} ${action}`;
    failures.forget(key);
    const stopTelling = tellWhileUnderWay(
      <>
        {action} <b>{name}</b>
      </>,
    );
    // The message ends even if run rejects; the rejection then goes on to the caller.
    const outcome = await run().finally(stopTelling);

    if (!outcome.isOk) {
      logWarning(`Failed to ${action} ${name}`, outcome.error);
      failures.show(
        key,
        <>
          <P>
            Failed to {action} <b>{name}</b>
            {ending}
          </P>
          <P>{formatUnknownError(outcome.error)}</P>
        </>,
        { clusterId },
      );
    }

    return outcome.isOk;
  };
});
