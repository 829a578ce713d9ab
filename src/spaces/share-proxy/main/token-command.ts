import { getClusterTokenChannel } from "#account/platform/contracts.ts";
import { getTokenStatus } from "#clouds/accounts/contracts.ts";
import { getTokenCommandInjectableBunch } from "#clouds/accounts/main/contracts.ts";
import { ostrelIdUserIdInjectionToken } from "#core/account/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import { StatusCodeError } from "#core/fetch/contracts.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { configuredProxyAgentInjectionToken } from "#settings/proxies/main/contracts.ts";
import { getExpiry, readClusterToken } from "./accepted-tokens.ts";
import { isAgentConnectedInjectionToken } from "./contracts.ts";
import { acceptedTokensInjectable, fetchTunnelPublicKeyInjectable } from "./share-proxy.ts";

/** Gives a token for a shared cluster, which the share proxy will take. */
export const getSharedClusterTokenInjectable = make("get-shared-cluster-token", (di) => {
  const userId = di.inject(ostrelIdUserIdInjectionToken);

  return async (spaceName: string, clusterId: string): Promise<string> => {
    const user = userId.get();

    if (!user) {
      throw new Error("Nobody is signed in to Ostrel ID");
    }

    const token = await di.inject(requestFromChannelInjectionToken)(getClusterTokenChannel, {
      spaceName,
      clusterId,
    });

    if (userId.get() !== user) {
      throw new Error("The user has signed out");
    }

    di.inject(acceptedTokensInjectable).accept(token);

    return token;
  };
});

export const clusterTokenCommand = getTokenCommandInjectableBunch({
  use: "cohesa get-exec-credential <space-name> <cluster-id>",
  short: "Get the token of a cluster that is shared in a space",
  missing: [
    "The only command is get-exec-credential",
    "Space name not specified",
    "Cluster id not specified",
  ],
  failure: "Failed to get the token of a shared cluster",
  describeError: formatUnknownError,
  getStatus:
    (di) =>
    async ([command, spaceName = "", clusterId = ""]) => {
      if (command !== "get-exec-credential") {
        throw new Error(`There is no command "${command}"`);
      }

      const token = await di.inject(getSharedClusterTokenInjectable)(spaceName, clusterId);

      return getTokenStatus(token, new Date(getExpiry(token)));
    },
});

export const isAgentConnectedInjectable = provide(
  isAgentConnectedInjectionToken,
  (di) => async (cluster) => {
    const token = await di.inject(requestFromChannelInjectionToken)(
      getClusterTokenChannel,
      cluster,
    );

    try {
      await di.inject(fetchTunnelPublicKeyInjectable)({
        tunnelServer: readClusterToken(token)?.aud ?? "",
        token,
        agent: di.inject(configuredProxyAgentInjectionToken) as never,
      });

      return true;
    } catch (error) {
      if (error instanceof StatusCodeError && error.status === 503) {
        return false;
      }

      throw error;
    }
  },
);
