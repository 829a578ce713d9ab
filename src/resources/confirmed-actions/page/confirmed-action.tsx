import { provide } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { confirmInjectionToken } from "#ui/components/modals/confirm-dialog-state.ts";
import { P } from "#ui/elements/elements.ts";
import { runConfirmedActionInjectionToken } from "../contracts.ts";

export const runConfirmedActionInjectable = provide(runConfirmedActionInjectionToken, (di) => {
  const confirm = di.inject(confirmInjectionToken);
  const showError = di.inject(showErrorNotificationInjectionToken);
  const logWarning = di.inject(logWarningInjectionToken);

  return async ({
    question,
    labelOk,
    isDestructive,
    run,
    failure: { action, name, ending = ":" },
  }) => {
    const isConfirmed = await confirm({
      labelOk,
      message: () => <P>{question()}</P>,
      ...(isDestructive && { className: "warning" }),
    });

    if (!isConfirmed) {
      return false;
    }

    const outcome = await run();

    if (!outcome.isOk) {
      logWarning(`Failed to ${action} ${name}`, outcome.error);
      showError(
        <>
          <P>
            Failed to {action} <b>{name}</b>
            {ending}
          </P>
          <P>{formatUnknownError(outcome.error)}</P>
        </>,
      );
    }

    return outcome.isOk;
  };
});
