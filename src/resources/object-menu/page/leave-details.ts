/*
 * Gives menu items a function that closes the details panel of their object when they were used
 * from the toolbar there.
 */
import { getInjectable } from "#core/container/injectable.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { hideKubeDetailsPanelWithAutoDetectionInjectionToken } from "#resources/details/contracts.ts";
import {
  type KubeObjectMenuPlace,
  kubeObjectMenuItemLifecycle,
  leaveDetailsInjectionToken,
} from "../contracts.ts";

export const leaveDetailsInjectable = getInjectable({
  id: "leave-details",
  injectionToken: leaveDetailsInjectionToken,
  lifecycle: kubeObjectMenuItemLifecycle,
  instantiate:
    (di, { clusterId, itemFor }: KubeObjectMenuPlace) =>
    async ({ selfLink }: KubeObject) => {
      // An item used from a list has no panel to leave, so the promise then resolves without doing
      // anything. Otherwise it resolves after the panel's own hiding is done.
      if (itemFor === "toolbar") {
        const hide = await di.inject(
          hideKubeDetailsPanelWithAutoDetectionInjectionToken,
          clusterId,
        );
        await hide(selfLink);
      }
    },
});
