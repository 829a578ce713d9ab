import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { clusterCommonFeature } from "#kube/clusters/feature.ts";
import { internalProxyFeature } from "../feature.ts";
import * as address from "./address.ts";
import * as fetchFromCluster from "./fetch-from-cluster.ts";
import * as login from "./login.ts";
import * as router from "./router.ts";
import * as routes from "./routes.ts";
import * as substitutes from "./substitutes.ts";
import * as testProxy from "./test-proxy.ts";

/** The proxy by which windows and programs reach clusters. */
export const internalProxyMainFeature = getFeature({
  id: "internal-proxy-main",
  register: (di) =>
    registerInjectablesFromModules(di, [
      address,
      fetchFromCluster,
      login,
      router,
      routes,
      substitutes,
      testProxy,
    ]),
  dependencies: [applicationFeature, clusterCommonFeature, internalProxyFeature],
});
