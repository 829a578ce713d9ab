/*
 * Carries a new name from the catalog to the persisted project. The rename handler is registered
 * for project entities and sends the name on as a request, while the menu item offers the renaming
 * for the same kind.
 */
import { onEntityRenameRegistrationInjectionToken } from "#catalog/entities/contracts.ts";
import { getRenameMenuItemInjectableBunch } from "#clouds/accounts/page/contracts.ts";
import { gkeProjectKind, gkeRenameProjectChannel } from "#clouds/google/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { entityApiVersion } from "#kube/entities/contracts.ts";

export const renameGkeProjectInjectable = getInjectable({
  id: "rename-gke-project",
  injectionToken: onEntityRenameRegistrationInjectionToken,
  instantiate: (di) => ({
    apiVersion: entityApiVersion,
    kind: gkeProjectKind,
    // The entity's id is the project's id, so it can be sent as it is.
    onRename: async ({ metadata: { id: projectId } }, newName) => {
      const renamed = await di.inject(requestFromChannelInjectionToken)(gkeRenameProjectChannel, {
        projectId,
        newName,
      });

      // An empty name is not checked here: it comes back as a failed result and is shown as an
      // error. Success stays silent.
      if (!renamed.isOk) {
        di.inject(showErrorNotificationInjectionToken)(
          `Failed to rename Google Cloud project: ${renamed.error.message}`,
        );
      }
    },
  }),
});

export const renameMenuItem = getRenameMenuItemInjectableBunch({
  id: "rename-gke-project-menu-item",
  kind: gkeProjectKind,
});
