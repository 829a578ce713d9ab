import { when } from "mobx";
import { onLoadOfApplicationInjectionToken } from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { clustersInViewInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import {
  clusterInjectionToken,
  requestClusterActivationInjectionToken,
} from "#kube/clusters/contracts.ts";

/** Windows show at once again what was in view in the last run, and would ask for it much later. */
export const connectClustersAtStartInjectable = getInjectable({
  id: "connect-clusters-at-start",
  injectionToken: onLoadOfApplicationInjectionToken,
  instantiate: (di) => {
    const activate = di.inject(requestClusterActivationInjectionToken);
    const logWarning = di.inject(logWarningInjectionToken);

    const connect = async (clusterId: string) => {
      const cluster = di.inject(clusterInjectionToken, clusterId);
      await when(() => cluster.get() !== undefined);
      // The window tells the user of a failure.
      await activate({ clusterId }).catch((error) =>
        logWarning(`Could not connect cluster "${clusterId}" at the start`, error),
      );
    };

    return {
      run: () => {
        // The application is not to wait for it.
        void di
          .inject(clustersInViewInjectionToken)
          .promise()
          .then((ids) => Promise.all([...ids].map(connect)));
      },
    };
  },
});
