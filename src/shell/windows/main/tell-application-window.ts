/*
 * Sends a message to the application window after making sure that the window is shown. The work
 * runs as an orphan promise, labelled with the channel's id.
 */
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import {
  applicationWindowId,
  requestFromWindowInjectionToken,
} from "#shell/window-messaging/contracts.ts";
import { showApplicationWindowInjectionToken } from "../contracts.ts";
import { tellApplicationWindowInjectionToken } from "./contracts.ts";

export const tellApplicationWindowInjectable = provide(
  tellApplicationWindowInjectionToken,
  (di) => {
    const withOrphanPromise = di.inject(withOrphanPromiseForInjectionToken);

    return (channel, ...message) =>
      withOrphanPromise(`tell-application-window(${channel.id})`)(async () => {
        // Awaited first, as the request needs a window to go to. If showing fails, nothing is
        // sent.
        await di.inject(showApplicationWindowInjectionToken)();
        await di.inject(requestFromWindowInjectionToken)(applicationWindowId, channel, ...message);
      })();
  },
);
