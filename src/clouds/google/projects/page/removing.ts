/*
 * Removes a project once the user has agreed. The question wraps the removal, and the removal
 * leaves its course to a helper shared by clouds, giving it the request to send, the event name
 * and the texts for each outcome.
 */
import { type CloudAccount, googleGkeCloud, toDistinctName } from "#clouds/accounts/contracts.ts";
import {
  disconnectAndRemoveAccountInjectionToken,
  getAskingRemovalInjectable,
  getRemoveMenuItemInjectableBunch,
} from "#clouds/accounts/page/contracts.ts";
import { gkeProjectKind, gkeRemoveProjectChannel } from "#clouds/google/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";

export const removeGkeProjectInjectable = make(
  "remove-gke-project",
  (di) =>
    ({ id: projectId, name }: CloudAccount, uiOrigin: string): Promise<void> =>
      di.inject(disconnectAndRemoveAccountInjectionToken)({
        kind: gkeProjectKind,
        id: projectId,
        // Passed as a function, so that the request is not sent before the helper calls it.
        remove: () =>
          di.inject(requestFromChannelInjectionToken)(gkeRemoveProjectChannel, { projectId }),
        eventName: "gke-project-remove",
        uiOrigin,
        messages: {
          notDisconnected:
            "Failed to disconnect the project's clusters. Disconnect them and try again.",
          removed: `Google Cloud project ${name} removed`,
          notRemoved: (reason) => `Failed to remove Google Cloud project: ${reason}`,
        },
      }),
);

/**
 * The question uses the distinct name, made from name and id, as two projects may bear the same
 * name.
 */
export const askToRemoveGkeProjectInjectable = getAskingRemovalInjectable(
  "ask-to-remove-gke-project",
  (project) =>
    `Remove the project ${toDistinctName(project)} and its clusters from Ostrel? Nothing changes in Google Cloud.`,
  removeGkeProjectInjectable,
);

/**
 * The menu item gets just the cloud and the kind, with no removal of its own.
 */
export const removeMenuItem = getRemoveMenuItemInjectableBunch({
  cloud: googleGkeCloud,
  kind: gkeProjectKind,
});
