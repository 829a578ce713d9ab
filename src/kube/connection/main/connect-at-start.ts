import { when } from "mobx";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { clustersInViewInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import {
  clusterInjectionToken,
  requestClusterActivationInjectionToken,
} from "#kube/clusters/contracts.ts";

/** Windows show at once again what was in view in the last run, and would ask for it much later. */
export const connectClustersAtStart = getInstantInjectableBunch({
  id: "connect-clusters-at-start",
  run: {
    consumptions: [
      clusterInjectionToken,
      clustersInViewInjectionToken,
      logWarningInjectionToken,
      requestClusterActivationInjectionToken,
    ],
    instantiate: (di) => () => () => {
      const activate = di.inject(requestClusterActivationInjectionToken)();
      const logWarning = di.inject(logWarningInjectionToken)();

      const connect = async (clusterId: string) => {
        await when(() => di.inject(clusterInjectionToken)(clusterId).get() !== undefined);
        // The window tells the user of a failure.
        await activate({ clusterId }).catch((error) =>
          logWarning(`Could not connect cluster "${clusterId}" at the start`, error),
        );
      };

      // The application is not to wait for it.
      void di
        .inject(clustersInViewInjectionToken)()
        .promise()
        .then((ids) => Promise.all([...ids].map(connect)));
    },
  },
});
