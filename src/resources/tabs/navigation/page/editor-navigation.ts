/*
 * Opens the YAML editor of an object in the dock of its cluster. It first checks that the cluster
 * serves the kind and version, then brings a tab of that cluster to the front if another is
 * selected, and only then asks for the dock and adds the editor tab to it.
 */
import { computed } from "mobx";
import { podKind } from "#kube/kind-registry/contracts.ts";
import { apiManagerInjectionToken } from "#kube/stores/contracts.ts";
import {
  clusterIsConnected,
  selectedClusterTabInjectionToken,
  showKubeResourceTabInjectionToken,
} from "#resources/tabs/contracts.ts";
import { clusterScopedDockIdInjectionToken } from "#workspace/dock/contracts.ts";
import { showEditResourceTabInjectionToken } from "#workspace/edit-resource/contracts.ts";
import { getNavigationTargetInjectableBunch } from "#workspace/navigation/contracts.ts";
import { kubeResourceEditorNavigationTargetKind } from "../contracts.ts";

export const editorNavigation = getNavigationTargetInjectableBunch({
  kind: kubeResourceEditorNavigationTargetKind,
  // Its dock is in the application window.
  window: "application",
  preconditions: [clusterIsConnected],
  navigate: {
    consumptions: [
      apiManagerInjectionToken,
      clusterScopedDockIdInjectionToken,
      selectedClusterTabInjectionToken,
      showEditResourceTabInjectionToken,
      showKubeResourceTabInjectionToken,
    ],
    instantiate:
      (di) =>
      () =>
      async ({ clusterId, kind, apiVersion, ref }) => {
        const apiManager = await di.inject(apiManagerInjectionToken)({ clusterId });

        // Checked before any tab is opened, so a version that is not served rejects without
        // changing what the user sees.
        if (!apiManager.getApiByKind(kind, apiVersion)) {
          throw new Error(`The cluster does not serve ${kind} in version ${apiVersion}.`);
        }

        const selectedTab = await di.inject(selectedClusterTabInjectionToken)();

        if (selectedTab.get()?.clusterId !== clusterId) {
          // The object's own kind comes first and pods second, and only the first match is used. A
          // kind without a list thus leads to the pods.
          const [showList] = [kind, podKind].flatMap((listed) =>
            di.injectMany(showKubeResourceTabInjectionToken.for(listed))(clusterId),
          );
          // With neither list registered, this does nothing and the editor still opens.
          await showList?.();
        }

        const dockId = await di.inject(clusterScopedDockIdInjectionToken)(clusterId);
        const showTab = await di.inject(showEditResourceTabInjectionToken)(dockId);
        // The link is built from the kind, the version and the object's reference together.
        const selfLink = apiManager.lookupApiLink({ kind, apiVersion, ...ref });

        await showTab({ clusterId, kind, name: ref.name, selfLink });
      },
  },
  // Going back there would open the editor once more.
  isReachable: { instantiate: () => () => () => computed(() => false) },
  describe: ({ kind, ref }) => `Edit ${kind} ${ref.name}`,
});
