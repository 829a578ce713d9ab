import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import {
  type RequestChannel,
  requestFromChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { unlessConnectionEnded } from "#desktop/connection/peer.ts";

/** Asks main for a change that nobody waits for. */
export const askForChangeInjectable = getInjectable2({
  id: "ask-for-change-of-state",
  consumptions: [requestFromChannelInjectionToken, withOrphanPromiseForInjectionToken],
  instantiate: (di) => {
    const getRequest = di.inject(requestFromChannelInjectionToken);
    const withOrphanPromiseFor = di.inject(withOrphanPromiseForInjectionToken);

    return () =>
      withOrphanPromiseFor()("ask-for-change-of-state")(
        <Message extends object>(channel: RequestChannel<Message, void>, message: Message) =>
          // A page that goes has its changes made all the same.
          getRequest()(channel as RequestChannel<object, void>, message).catch(
            unlessConnectionEnded,
          ),
      );
  },
});
