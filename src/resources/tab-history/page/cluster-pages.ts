import { getInjectable } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { hideKubeObjectDetailsPanelInjectionToken } from "#resources/details/contracts.ts";
import {
  isKubernetesResourceInDrilledInEntityInjectionToken,
  type KubernetesResourceTabData,
  onImmediateClusterTabChangeToken,
  showEphemeralTabInjectionToken,
} from "#resources/tabs/contracts.ts";
import { addToHistoryInjectionToken } from "#workspace/navigation/history/contracts.ts";

/** The tab of a page may be gone by the time that the user comes back to the page. */
export const addTabChangeHistoryInjectable = getInjectable({
  id: "add-tab-change-history",
  injectionToken: onImmediateClusterTabChangeToken,
  tags: [applicationWindowOnly],
  instantiate: async (di) => {
    const add = di.inject(addToHistoryInjectionToken);

    return ({ clusterId, resource }: KubernetesResourceTabData) =>
      add({
        description: `Show "${resource}" for cluster "${clusterId}"`,
        isEnabled: di.inject(isKubernetesResourceInDrilledInEntityInjectionToken, {
          clusterId,
          resource,
        }),
        callback: async () => {
          const showTab = await di.inject(showEphemeralTabInjectionToken);
          const tabId = await showTab({ clusterId, resource });
          // The user comes back to the list, not to what he has opened in it later.
          await (await di.inject(hideKubeObjectDetailsPanelInjectionToken, tabId))();
        },
      });
  },
});
