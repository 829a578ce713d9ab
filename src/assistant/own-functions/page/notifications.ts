/*
 * Lets AI tools read the notifications on screen and dismiss one of them by its id. Both functions
 * go through the same list of shown notifications, and dismissing looks the id up in it afresh,
 * since the user may have closed the notification after it was listed. Messages can be React
 * nodes, so they are turned into plain text before they leave.
 */
import {
  getAskAiFunctionInjectableBunch,
  getAskAiFunctionKind,
} from "#core/ask-ai-functions/contracts.ts";
import {
  dismissNotificationInjectionToken,
  listShownNotificationsInjectionToken,
  type ShownNotification,
} from "#core/notifications/contracts.ts";
import { getTextOf } from "../text-of.ts";

export const listNotificationsFunction = getAskAiFunctionInjectableBunch({
  kind: getAskAiFunctionKind<
    object,
    {
      readonly notifications: readonly {
        readonly id: string;
        readonly status: ShownNotification["status"];
        readonly text: string;
      }[];
    }
  >()("list-notifications"),
  offeredIn: "every-conversation",
  description:
    "Tells which notifications Ostrel shows the user now, such as an error that he asks about.",
  inputDescription: "Nothing: an empty object.",
  outputDescription:
    '`notifications`: each notification now shown, with `id` (string), `status` ("ok", "error" or "info") and `text` (string, what it says).',
  invoke: {
    consumptions: [listShownNotificationsInjectionToken],
    // Where no list of notifications is registered, the answer is an empty array and not a
    // failure.
    instantiate: (di) => () => async () => ({
      notifications: (di.injectMaybe(listShownNotificationsInjectionToken)()?.() ?? []).map(
        ({ id, status, message }) => ({ id, status, text: getTextOf(message) }),
      ),
    }),
  },
});

export const dismissNotificationFunction = getAskAiFunctionInjectableBunch({
  kind: getAskAiFunctionKind<{ readonly id: string | number }>()("dismiss-notification"),
  offeredIn: "every-conversation",
  description:
    "Dismisses a notification Ostrel shows the user, as they do with its close button. Use it once what the notification tells of is no longer so, as an error you fixed, never to hide what still is: the user would miss it.",
  inputDescription: "`id` (string or number): the notification's, as list-notifications gives it.",
  inputSchema: { required: ["id"], properties: { id: { type: ["string", "number"] } } },
  outputDescription:
    "Nothing. Resolves once it is dismissed; fails when no notification of the id is shown, as one the user dismissed already.",
  invoke: {
    consumptions: [dismissNotificationInjectionToken, listShownNotificationsInjectionToken],
    instantiate:
      (di) =>
      () =>
      async ({ id }) => {
        // Compares the ids as strings, because a tool may send back the number 7 as "7" or the
        // other way round. When there is no list, the optional call skips `find` as well and
        // `shown` is undefined.
        const shown = di
          .injectMaybe(listShownNotificationsInjectionToken)()?.()
          .find((notification) => String(notification.id) === String(id));

        // Dismisses with the id of the notification found, not with the one from the input, so its
        // type is the one the list uses. A missing dismisser or a falsy answer from it ends in the
        // same error as an unknown id.
        if (!shown || !di.injectMaybe(dismissNotificationInjectionToken)()?.(shown.id)) {
          throw new Error(
            `No notification of the id "${id}" is shown; list-notifications tells which are.`,
          );
        }
      },
  },
});
