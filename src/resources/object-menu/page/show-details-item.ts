/*
 * Adds "Show Details" to the menu of an object in a list, which opens the details panel for that
 * object's link.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { showKubeDetailsPanelWithAutoDetectionInjectionToken } from "#resources/details/contracts.ts";
import { VisibilityIcon } from "#ui/components/icons/named-icons.tsx";
import { kubeObjectMenuItemInjectionToken, kubeObjectMenuItemLifecycle } from "../contracts.ts";

export const showDetailsMenuItemInjectable = getInjectable({
  id: "show-kube-object-details-menu-item",
  injectionToken: kubeObjectMenuItemInjectionToken,
  lifecycle: kubeObjectMenuItemLifecycle,
  // The toolbar stands above the details themselves, where the item would have nothing to open, so
  // it contributes an empty list there.
  instantiate:
    (di, { clusterId, itemFor }) =>
    ({ selfLink }) =>
      itemFor === "toolbar"
        ? []
        : {
            id: "show-kube-object-details",
            kind: "action",
            labelText: "Show Details",
            Icon: VisibilityIcon,
            orderNumber: 0,
            // The function that shows the panel is injected on click and not when the menu is
            // built, so building the menu doesn't wait for it.
            onClick: async () => {
              const show = await di.inject(
                showKubeDetailsPanelWithAutoDetectionInjectionToken,
                clusterId,
              );
              await show(selfLink);
            },
          },
});
