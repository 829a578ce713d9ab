/*
 * Lets AI tools in the main process ask an application window to act in a cluster's dock. One
 * factory turns a message channel into an action that checks the cluster, then the window, and
 * then sends the request. Five default actions are made from it, one for each channel, and they
 * differ in nothing but their token and channel.
 */
import { getInjectable, provide } from "#core/container/injectable.ts";
import type { InjectionToken } from "#core/container/injection-token.ts";
import {
  type MessageChannel,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import { clusterRecordsInjectionToken } from "#kube/clusters/records/contracts.ts";
import {
  isApplicationWindow,
  windowsForMessagingInjectionToken,
} from "#shell/window-messaging/contracts.ts";
import {
  createResourceActionInjectionToken,
  createResourceChannel,
  type DockToolAction,
  editResourceActionInjectionToken,
  editResourceChannel,
  openLogsActionInjectionToken,
  openLogsChannel,
  openTerminalActionInjectionToken,
  openTerminalChannel,
  sendTerminalCommandActionInjectionToken,
  sendTerminalCommandChannel,
} from "../contracts.ts";
import { getActionOfApplicationWindowInjectionToken } from "./contracts.ts";

export const getActionOfApplicationWindowInjectable = provide(
  getActionOfApplicationWindowInjectionToken,
  (di) => {
    const clusters = di.inject(clusterRecordsInjectionToken);
    // The cast lets one function send on channels with different request types. The compiler no
    // longer matches message and channel at this call, so both must come from the same action.
    const sendMessage = di.inject(sendMessageToChannelInjectionToken) as (
      channel: MessageChannel<unknown>,
      message: unknown,
    ) => void;

    // Asked anew for each request, as windows come and go. A single window has to meet both
    // conditions: it is an application window, and its page is connected and can receive messages.
    const isWindowOpen = () =>
      di
        .injectMany(windowsForMessagingInjectionToken)
        .flatMap((windows) => windows.get())
        .some(({ id, window }) => isApplicationWindow(id) && window.connectedPage.get());

    return (channel) => async (request) => {
      // Checked before the window, so a request that fails on both counts reports
      // "unknown-cluster". In either failure nothing is sent, and the caller gets an error result
      // instead of an exception.
      if (!clusters.get().some(({ id }) => id === request.clusterId)) {
        return result.error("unknown-cluster");
      }

      if (!isWindowOpen()) {
        return result.error("no-application-window");
      }

      sendMessage(channel as MessageChannel<unknown>, request);

      return result.ok();
    };
  },
);

/**
 * The shared type parameter ties token and channel to one request type, so a mismatched pair
 * doesn't compile when their requests differ. The id derives from the channel: "open-terminal"
 * gives "open-terminal-action-default".
 */
const getDefaultAction = <Request extends { readonly clusterId: string }>(
  injectionToken: InjectionToken<DockToolAction<Request>>,
  channel: MessageChannel<Request>,
) =>
  getInjectable({
    id: `${channel.id}-action-default`,
    injectionToken,
    // The action is built once on instantiation, while its checks run at each call, so later
    // changes to clusters and windows are seen.
    instantiate: (di) => di.inject(getActionOfApplicationWindowInjectionToken)(channel),
  });

export const openTerminalActionInjectable = getDefaultAction(
  openTerminalActionInjectionToken,
  openTerminalChannel,
);
export const openLogsActionInjectable = getDefaultAction(
  openLogsActionInjectionToken,
  openLogsChannel,
);
export const editResourceActionInjectable = getDefaultAction(
  editResourceActionInjectionToken,
  editResourceChannel,
);
export const sendTerminalCommandActionInjectable = getDefaultAction(
  sendTerminalCommandActionInjectionToken,
  sendTerminalCommandChannel,
);
export const createResourceActionInjectable = getDefaultAction(
  createResourceActionInjectionToken,
  createResourceChannel,
);
