/*
 * Receives the requests of AI tools over message channels and carries them out in the docks and
 * views of the application window. The local getListener wraps each action: it puts the request
 * into the queue of its cluster, and logs and shows what goes wrong. Actions for terminals and
 * editing are injected, while those for logs, new resources and navigation are written out here.
 * They return promises, which the queue needs to know when the next request may start.
 */
import type { Di } from "#core/container/di.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import {
  getMessageChannelListenerInjectable,
  type MessageChannel,
} from "#core/messaging/contracts.ts";
import { showCheckedErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { withConcurrencyLimit } from "#core/utilities/promises/concurrency.ts";
import { connectClusterInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import { navigateToKubeResourceDetailsInjectionToken } from "#resources/details/contracts.ts";
import { navigateToKubeResourceListInjectionToken } from "#resources/tabs/navigation/contracts.ts";
import { showPodLogsTabInjectionToken } from "#terminal/pod-logs/contracts.ts";
import { showCreateResourceTabInjectionToken } from "#workspace/create-resource/contracts.ts";
import { clusterScopedDockIdInjectionToken } from "#workspace/dock/contracts.ts";
import {
  createResourceChannel,
  editResourceChannel,
  openLogsChannel,
  openResourceDetailsChannel,
  openTerminalChannel,
  sendTerminalCommandChannel,
  showResourceTabChannel,
} from "../contracts.ts";
import { editResourceInjectable } from "./edit-resource.ts";
import { findKindInjectable } from "./find-kind.ts";
import { openTerminalInjectable, typeCommandInjectable } from "./terminals.ts";

/** Lets what is asked for a cluster happen in its order: a command goes into the terminal opened before it. */
export const oneAtATimeInjectable = getInjectable({
  id: "one-request-of-ai-tools-at-a-time",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // The id is not used in the body, yet it is the key of the singleton: requests with the same id
  // get the same limiter. Two requests for cluster "a" run one after the other, while one for "b"
  // need not wait for them.
  instantiate: (_di, _clusterId: string) => withConcurrencyLimit(1),
});

/** All windows hear of each request. Only the application window has docks, so it alone acts. */
const getListener = <Request extends { readonly clusterId: string }>(
  id: string,
  channel: MessageChannel<Request>,
  act: (di: Di) => (request: Request) => Promise<unknown>,
) =>
  getMessageChannelListenerInjectable({
    id,
    channel,
    tags: [applicationWindowOnly],
    // Errors end in this handler, so its promise resolves even when the action failed, and the
    // sender does not learn of it.
    getHandler: (di) => async (request) => {
      try {
        // act(di) runs as soon as the request arrives, and only the function it returns waits for
        // its turn. Whatever depends on earlier requests therefore belongs in that inner function.
        await di.inject(oneAtATimeInjectable, request.clusterId)(act(di))(request);
      } catch (error) {
        // Who asked for it has had his answer.
        di.inject(logErrorInjectionToken)(`[AI TOOLS]: "${channel.id}" failed`, error);
        // Where no notification is registered the list is empty, and the failure is only logged.
        const [showError] = di.injectMany(showCheckedErrorNotificationInjectionToken);
        showError?.(error, "Ostrel could not show what an AI tool asked for.");
      }
    },
  });

export const openTerminalListenerInjectable = getListener(
  "open-terminal",
  openTerminalChannel,
  (di) => di.inject(openTerminalInjectable),
);

/**
 * Uses the same queue as open-terminal, so a command sent right after that request looks for its
 * terminal only once the opening has finished.
 */
export const sendTerminalCommandListenerInjectable = getListener(
  "send-terminal-command",
  sendTerminalCommandChannel,
  (di) => di.inject(typeCommandInjectable),
);

export const openLogsListenerInjectable = getListener(
  "open-logs",
  openLogsChannel,
  (di) => async (request) => {
    // The connection is awaited before the dock is touched, so a cluster that cannot be reached
    // leaves no empty tab for logs behind.
    await di.inject(connectClusterInjectionToken, request.clusterId);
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
 * Passes the YAML on as plain text; whether it is valid is not examined here.
 */
export const createResourceListenerInjectable = getListener(
  "create-resource",
  createResourceChannel,
  (di) =>
    ({ clusterId, yaml }) =>
      di.inject(showCreateResourceTabInjectionToken, clusterId)({ text: yaml }),
);

/**
 * Spreading the result of the lookup supplies both kind and apiVersion. An unknown resource type
 * throws before any navigation, and the user sees the error through getListener.
 */
export const openResourceDetailsListenerInjectable = getListener(
  "open-resource-details",
  openResourceDetailsChannel,
  (di) =>
    ({ clusterId, resourceType, resourceName: name, namespace }) =>
      di.inject(navigateToKubeResourceDetailsInjectionToken)({
        clusterId,
        ...di.inject(findKindInjectable)(resourceType),
        ref: { name, namespace },
      }),
);

export const showResourceTabListenerInjectable = getListener(
  "show-resource-tab",
  showResourceTabChannel,
  (di) =>
    async ({ clusterId, resourceType, namespace }) => {
      const { kind } = di.inject(findKindInjectable)(resourceType);
      // A missing or empty namespace widens the list to all namespaces; "default" narrows it to
      // ["default"].
      await di.inject(navigateToKubeResourceListInjectionToken)({
        clusterId,
        kind,
        namespaces: namespace ? [namespace] : "all",
      });
    },
);
