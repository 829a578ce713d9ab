/*
 * Builds the error notification for a manual run of a CronJob that failed: the CronJob's name, the
 * reason given by the caller, and the error itself, which may be of any type and so is turned into
 * text first.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { P } from "#ui/elements/elements.ts";

export const showTriggerFailureInjectable = getInjectable({
  id: "show-failure-notification",
  instantiate: (di) => {
    const showError = di.inject(showErrorNotificationInjectionToken);

    return (cronJobName: string, reason: string, error: unknown) =>
      showError(
        <>
          <P>
            Failed to manually trigger CronJob <b>{cronJobName}</b>:
          </P>
          <P>{reason}</P>
          <P>{formatUnknownError(error)}</P>
        </>,
      );
  },
});
