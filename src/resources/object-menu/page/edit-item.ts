/*
 * Contributes the Edit item to the menus of objects that are in the cluster. A click navigates to
 * the editor, waits for that to finish and then leaves the details the action came from. Both
 * steps share one error handler, which shows a notification.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { isInCluster } from "#kube/api/synthetic-objects.ts";
import { getKubeResourceKind, getKubernetesApiVersion } from "#kube/kind-registry/contracts.ts";
import { navigateToKubeResourceEditorInjectionToken } from "#resources/tabs/navigation/contracts.ts";
import { EditIcon } from "#ui/components/icons/named-icons.tsx";
import { isNavigationSupersededError } from "#workspace/navigation/contracts.ts";
import {
  kubeObjectMenuItemInjectionToken,
  kubeObjectMenuItemLifecycle,
  leaveDetailsInjectionToken,
} from "../contracts.ts";

/** Opens an object's YAML in the dock, which is in another window where this one shows a single tab. */
export const editKubeObjectMenuItemInjectable = getInjectable({
  id: "edit-kube-object-menu-item",
  injectionToken: kubeObjectMenuItemInjectionToken,
  lifecycle: kubeObjectMenuItemLifecycle,
  instantiate: (di, place) => {
    const navigateToEditor = di.inject(navigateToKubeResourceEditorInjectionToken);
    const showError = di.inject(showErrorNotificationInjectionToken);
    const leaveDetails = di.inject(leaveDetailsInjectionToken, place);

    const edit = async (object: KubeObject) => {
      // The namespace is undefined for objects that belong to the whole cluster, such as nodes.
      const { name, namespace } = object.metadata;

      try {
        // Passes only what identifies the object, not the object itself, so the editor does not
        // receive the state that the menu was opened with.
        await navigateToEditor({
          clusterId: place.clusterId,
          kind: getKubeResourceKind(object.kind),
          apiVersion: getKubernetesApiVersion(object.apiVersion),
          ref: { name, namespace },
        });
        // Comes after the navigation on purpose: if that throws, this line is skipped and the
        // details stay open.
        await leaveDetails(object);
      } catch (error) {
        // A superseded navigation gave way to another one, which is no failure to bother the user
        // with.
        if (!isNavigationSupersededError(error)) {
          showError(`Failed to edit ${object.kind} ${name}: ${formatUnknownError(error)}`, {
            clusterId: place.clusterId,
          });
        }
      }
    };

    // Objects that are not in the cluster have nothing that could be edited there, and get no
    // item.
    return (object) =>
      isInCluster(object)
        ? {
            id: "edit-kube-object",
            kind: "action",
            labelText: "Edit",
            Icon: EditIcon,
            orderNumber: 1_000,
            onClick: () => edit(object),
          }
        : [];
  },
});
