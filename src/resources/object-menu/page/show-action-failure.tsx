/*
 * Provides the function by which actions on objects report that they failed: an error notification
 * that names the action and the object, with the error's text below.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { P } from "#ui/elements/elements.ts";
import { showActionFailureInjectionToken } from "../contracts.ts";

export const showActionFailureInjectable = getInjectable({
  id: "show-failure-of-kube-object-action",
  injectionToken: showActionFailureInjectionToken,
  instantiate: (di) => {
    const showError = di.inject(showErrorNotificationInjectionToken);

    // The action continues the words "Failed to", so "delete" and "web" read "Failed to delete
    // web:". The default colon leads over to the error; another ending replaces it.
    return (action, name, error, ending = ":") =>
      showError(
        <>
          <P>
            Failed to {action} <b>{name}</b>
            {ending}
          </P>
          <P>{formatUnknownError(error)}</P>
        </>,
      );
  },
});
