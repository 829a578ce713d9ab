import { userInputInjectionToken } from "#core/ai-tool-driving/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { connectClusterInjectionToken } from "#kube/clusters/connecting/contracts.ts";

/** Connects a cluster, which may take so long that the user has begun to type again. */
export const connectForToolInjectable = make(
  "connect-cluster-for-ai-tool",
  (di) => async (clusterId: string) => {
    await di.inject(connectClusterInjectionToken, clusterId);
    await di.inject(userInputInjectionToken).untilPause();
  },
);
