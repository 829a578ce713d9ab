import { provide } from "#core/container/injectable.ts";
import {
  createNodeFetchHeadersInjectionToken,
  type FetchInit,
  legacyFetchInjectable,
} from "#core/fetch/contracts.ts";
import { loggerInjectionToken } from "#core/logging/contracts.ts";
import { isDevelopmentInjectionToken } from "#core/platform/contracts.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { KubeApi } from "#kube/api/kube-api.ts";
import { KubeJsonApi } from "#kube/api/kube-json-api.ts";
import { createKubeApiForConnectionInjectionToken, type KubeConnection } from "./contracts.ts";
import { getKubeApiDependencies } from "./kube-json-api.ts";
import { toLimitedResponse } from "./limited-response.ts";

/** Without settings of its own, a connection is made as all others are. */
const getAgent = ({ cluster, user, agent }: KubeConnection): FetchInit["agent"] => {
  const options = {
    ...(cluster.skipTLSVerify && { rejectUnauthorized: false }),
    ...(cluster.caData && { ca: cluster.caData }),
    ...(user.clientCertificateData && { cert: user.clientCertificateData }),
    ...(user.clientKeyData && { key: user.clientKeyData }),
  };

  return agent ?? (Object.keys(options).length > 0 ? { options } : undefined);
};

export const createKubeApiForConnectionInjectable = provide(
  createKubeApiForConnectionInjectionToken,
  (di) => {
    const dependencies = getKubeApiDependencies(di);
    const legacyFetch = di.inject(legacyFetchInjectable);
    const jsonApiDependencies = {
      legacyFetch,
      fetch: withTryForResult(async (address: string, init?: RequestInit) =>
        toLimitedResponse(await legacyFetch(address, init), {
          path: address,
          method: init?.method,
        }),
      ),
      createNodeFetchHeaders: di.inject(createNodeFetchHeadersInjectionToken),
      logger: di.inject(loggerInjectionToken),
    };
    const debug = di.inject(isDevelopmentInjectionToken);

    return (connection, objectConstructor, ApiClass = KubeApi) => {
      const { token } = connection.user;
      const agent = getAgent(connection);
      const init: FetchInit = agent ? { agent } : {};

      const request = new KubeJsonApi(
        jsonApiDependencies,
        {
          serverAddress: connection.cluster.server,
          debug,
          ...(token && {
            getRequestOptions: async () => ({
              headers: {
                authorization: `Bearer ${typeof token === "function" ? await token() : token}`,
              },
            }),
          }),
        },
        init,
      );

      return new ApiClass(dependencies, { objectConstructor, request });
    };
  },
);
