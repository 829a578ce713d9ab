/*
 * Ends the failure of an answer's action here: it is logged first, then shown, and not thrown on.
 * A caller that awaits the result therefore cannot tell from it whether the action worked.
 */
import { make } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";

/** Runs what was asked for by the answer to a question, and tells the user if it fails. */
export const runAnswerInjectable = make("run-answer", (di) => {
  const logError = di.inject(logErrorInjectionToken);

  return async (
    name: "Confirmation" | "Cancellation",
    act: (() => unknown) | undefined,
    clusterId: string | undefined,
  ) => {
    try {
      // Awaiting catches a rejected promise as well as a direct throw.
      await act?.();
    } catch (error) {
      logError(`${name} action failed`, error);

      // Looked up only on failure. There may be several.
      for (const showError of di.injectMany(showErrorNotificationInjectionToken)) {
        showError(
          <>
            <p>{name} action failed:</p>
            <p>{formatUnknownError(error)}</p>
          </>,
          { clusterId },
        );
      }
    }
  };
});
