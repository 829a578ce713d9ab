import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { hostsForStreams } from "#desktop/connection/addresses.ts";
import {
  apiKubePrefix,
  fetchFromClusterInjectionToken,
  hostHeaderBaseForInternalApisInjectionToken,
  pathOfClusters,
} from "../contracts.ts";

const isWatch = (path: string) => /[?&](?:watch|follow)=(?:1|true)(?:&|$)/.test(path);

export const fetchFromClusterInjectable = getInjectable({
  id: "fetch-from-cluster",
  injectionToken: fetchFromClusterInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  causesSideEffects: true,
  instantiate: (di, clusterId: string) => {
    const host = di.inject(hostHeaderBaseForInternalApisInjectionToken);
    const base = `${pathOfClusters}${clusterId}${apiKubePrefix}`;

    return (path, init) =>
      fetch(`https://${isWatch(path) ? `${nextHostForStreams()}.` : ""}${host}${base}${path}`, {
        ...init,
        // That is how main knows us.
        credentials: "include",
      });
  },
});

let streams = 0;

const nextHostForStreams = () => {
  streams += 1;

  return hostsForStreams[streams % hostsForStreams.length];
};
