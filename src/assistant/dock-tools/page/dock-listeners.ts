/*
 * Ties the channels for terminals, logs, editing and creating resources to the code that acts on
 * them in a cluster's dock. getListener queues the requests of one cluster, waits until the user
 * pauses and reports failures, so the functions passed to it may simply throw.
 */
import { showPodLogsTabInjectionToken } from "#terminal/pod-logs/contracts.ts";
import { showCreateResourceTabInjectionToken } from "#workspace/create-resource/contracts.ts";
import { clusterScopedDockIdInjectionToken } from "#workspace/dock/contracts.ts";
import {
  createResourceChannel,
  editResourceChannel,
  openLogsChannel,
  openTerminalChannel,
  sendTerminalCommandChannel,
} from "../contracts.ts";
import { connectForToolInjectable } from "./connect.ts";
import { editResourceInjectable } from "./edit-resource.ts";
import { getListener } from "./get-listener.ts";
import { openTerminalInjectable, typeCommandInjectable } from "./terminals.ts";

export const openTerminalListenerInjectable = getListener(
  "open-terminal",
  openTerminalChannel,
  (di) => di.inject(openTerminalInjectable),
);

export const sendTerminalCommandListenerInjectable = getListener(
  "send-terminal-command",
  sendTerminalCommandChannel,
  (di) => di.inject(typeCommandInjectable),
);

export const openLogsListenerInjectable = getListener(
  "open-logs",
  openLogsChannel,
  (di) => async (request) => {
    // Connecting is awaited first: if it fails, the error goes to getListener and no tab for logs
    // is opened.
    await di.inject(connectForToolInjectable)(request.clusterId);
    const dockId = await di.inject(clusterScopedDockIdInjectionToken, request.clusterId);
    const showLogs = await di.inject(showPodLogsTabInjectionToken, dockId);
    await showLogs(request);
  },
);

export const editResourceListenerInjectable = getListener(
  "edit-resource",
  editResourceChannel,
  (di) => di.inject(editResourceInjectable),
);

/**
 * The YAML becomes the text of the tab as it came. It is not parsed here, so text with mistakes is
 * not refused at this point.
 */
export const createResourceListenerInjectable = getListener(
  "create-resource",
  createResourceChannel,
  (di) =>
    ({ clusterId, yaml }) =>
      di.inject(showCreateResourceTabInjectionToken, clusterId)({ text: yaml }),
);
