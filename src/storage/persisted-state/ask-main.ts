import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import {
  type RequestChannel,
  requestFromChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { unlessConnectionEnded } from "#desktop/connection/peer.ts";

/** Asks main for a change that nobody waits for. */
export const askForChangeInjectable = make("ask-for-change-of-state", (di) =>
  di.inject(withOrphanPromiseForInjectionToken)("ask-for-change-of-state")(
    <Message extends object>(channel: RequestChannel<Message, void>, message: Message) =>
      // A page that goes has its changes made all the same.
      di
        .inject(requestFromChannelInjectionToken)(channel as RequestChannel<object, void>, message)
        .catch(unlessConnectionEnded),
  ),
);
