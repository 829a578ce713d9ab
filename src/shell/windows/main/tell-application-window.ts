import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
import { showApplicationWindowInjectionToken } from "../contracts.ts";
import { tellApplicationWindowInjectionToken } from "./contracts.ts";

export const tellApplicationWindowInjectable = provide(
  tellApplicationWindowInjectionToken,
  (di) => {
    const send = di.inject(sendMessageToChannelInjectionToken);
    const withOrphanPromise = di.inject(withOrphanPromiseForInjectionToken);

    return (channel, ...message) =>
      withOrphanPromise(`tell-application-window(${channel.id})`)(async () => {
        await di.inject(showApplicationWindowInjectionToken)();
        send(channel, ...message);
      })();
  },
);
