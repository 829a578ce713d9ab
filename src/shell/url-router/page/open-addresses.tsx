/*
 * Acts in a page on what main says about addresses. A valid one goes through the routes of the
 * page itself, which may know it even if main does not. An invalid one becomes an error
 * notification with main's text.
 */
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { getMessageChannelListenerInjectable } from "#core/messaging/contracts.ts";
import {
  showErrorNotificationInjectionToken,
  showInfoNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { ostrelProtocolInternalChannel, ostrelProtocolInvalidChannel } from "../contracts.ts";
import { ostrelProtocolRoutesInjectable } from "../routes.ts";

/** Long enough to be read. */
const timeOfShortNotification = 5_000;

/** One window acts on an address, whatever windows are open. */
export const openAddressInjectable = getMessageChannelListenerInjectable({
  id: "open-address",
  channel: ostrelProtocolInternalChannel,
  tags: [applicationWindowOnly],
  getHandler: (di) => {
    const routes = di.inject(ostrelProtocolRoutesInjectable);

    return ({ rawUrl, attempt }) => {
      // The routing comes first because it also calls the window's handler. With the two
      // conditions swapped, an address that main had matched would not reach the window's route.
      if (routes.route(new URL(rawUrl)) === "missing" && attempt === "missing") {
        // Takes the first way to show notifications, if there is one, and shows nothing otherwise.
        const [showInfoNotification] = di.injectMany(showInfoNotificationInjectionToken);

        showInfoNotification?.(
          <p>
            Unknown action <code>{rawUrl}</code>. Are you on the latest version?
          </p>,
          { timeout: timeOfShortNotification },
        );
      }
    };
  },
});

/**
 * Main has already turned the error into text, so it is shown as it is. Unlike the note on unknown
 * actions, this one sets no timeout.
 */
export const tellOfInvalidAddressInjectable = getMessageChannelListenerInjectable({
  id: "tell-of-invalid-address",
  channel: ostrelProtocolInvalidChannel,
  getHandler:
    (di) =>
    ({ rawUrl, error }) => {
      const [showErrorNotification] = di.injectMany(showErrorNotificationInjectionToken);

      showErrorNotification?.(
        <>
          <p>
            Failed to route <code>{rawUrl}</code>.
          </p>
          <p>
            <b>Error:</b> {error}
          </p>
        </>,
      );
    },
});
