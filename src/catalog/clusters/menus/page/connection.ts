import { getInjectable } from "#core/container/injectable.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { shownClusterInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { connectClusterInjectionToken } from "#kube/clusters/connecting/contracts.ts";

/** Connects a cluster that the user has chosen, who therefore hears of a failure. */
export const connectChosenClusterInjectable = getInjectable({
  id: "connect-chosen-cluster",
  instantiate: (di) => {
    const connect = di.injectFactory(connectClusterInjectionToken);

    return async (clusterId: string): Promise<void> => {
      try {
        await connect(clusterId);
      } catch {
        const name = di.inject(shownClusterInjectionToken, clusterId).name.get();
        const [showError] = di.injectMany(showErrorNotificationInjectionToken);
        showError?.(`Could not connect to "${name}".`);
      }
    };
  },
});
