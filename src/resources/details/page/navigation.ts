/*
 * Leads a navigation to the details of one object of a connected cluster. It turns kind, version
 * and reference into a link, loads the object into the store of that link and only then shows the
 * panel.
 */
import { expectDefined } from "#core/utilities/values/defined.ts";
import { apiManagerInjectionToken } from "#kube/stores/contracts.ts";
import { clusterIsConnected } from "#resources/tabs/contracts.ts";
import { kubeResourceListIsReachableInjectionToken } from "#resources/tabs/navigation/contracts.ts";
import { getNavigationTargetInjectableBunch } from "#workspace/navigation/contracts.ts";
import {
  kubeResourceDetailsNavigationTargetKind,
  showKubeDetailsPanelWithAutoDetectionInjectionToken,
} from "../contracts.ts";

export const detailsNavigation = getNavigationTargetInjectableBunch({
  kind: kubeResourceDetailsNavigationTargetKind,
  preconditions: [clusterIsConnected],
  navigate: {
    consumptions: [apiManagerInjectionToken, showKubeDetailsPanelWithAutoDetectionInjectionToken],
    instantiate:
      (di) =>
      () =>
      async ({ clusterId, kind, apiVersion, ref }, signal) => {
        const apiManager = await di.inject(apiManagerInjectionToken)({ clusterId });
        const selfLink = apiManager.lookupApiLink({ kind, apiVersion, ...ref });
        // Without a store there is nothing to load with, so the navigation ends here with a
        // message that names kind and version.
        const store = expectDefined(
          apiManager.getStore(selfLink),
          `The cluster does not serve ${kind} in version ${apiVersion}.`,
        );
        // The load comes before the panel, so when it rejects, no panel is opened.
        await store.load(ref);

        // Loading takes time, and a navigation given up meanwhile must not open a panel.
        if (!signal.aborted) {
          await (await di.inject(showKubeDetailsPanelWithAutoDetectionInjectionToken)(clusterId))(
            selfLink,
          );
        }
      },
  },
  isReachable: {
    consumptions: [kubeResourceListIsReachableInjectionToken],
    instantiate: (di) => () => (params) =>
      di.inject(kubeResourceListIsReachableInjectionToken)()(params),
  },
  describe: ({ kind, ref }) => `${kind} ${ref.name}`,
});
