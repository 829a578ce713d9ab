/*
 * Builds an API client for one kind of object from a plain description of a server and its user.
 * Shared dependencies are resolved when the injectable is instantiated, and each call of the
 * resulting function then makes its own `KubeJsonApi`, through which the API class gets its
 * requests. Credentials take two ways: a token becomes a header, while certificate and key belong
 * to the TLS connections of the dispatcher.
 */
import { Agent, type Dispatcher } from "undici";
import { getInjectable } from "#core/container/injectable.ts";
import {
  createNodeFetchHeadersInjectionToken,
  fetchInjectionToken,
  legacyFetchInjectable,
} from "#core/fetch/contracts.ts";
import {
  logErrorInjectionToken,
  loggerInjectionToken,
  logInfoInjectionToken,
  logWarningInjectionToken,
} from "#core/logging/contracts.ts";
import { isDevelopmentInjectionToken } from "#core/platform/contracts.ts";
import { setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import { KubeApi, type KubeApiClass } from "../kube-api.ts";
import { KubeJsonApi } from "../kube-json-api.ts";
import type { KubeObject, KubeObjectConstructor } from "../kube-object.ts";

/**
 * Reaches TLS as it stands, so the base64 of a kubeconfig has to be decoded beforehand.
 */
type Pem = string | Buffer;

export type KubeConnection = {
  readonly cluster: {
    readonly server: string;
    readonly skipTLSVerify?: boolean;
    readonly caData?: Pem;
  };
  readonly user: {
    /** A function is asked before every request. */
    readonly token?: string | (() => Promise<string>);
    readonly clientCertificateData?: Pem;
    readonly clientKeyData?: Pem;
  };
  /** Makes the connections in place of one that is made from the settings. */
  readonly agent?: Dispatcher;
};

/** Makes the `KubeApi` of a kind for a server that is no cluster of the application's. */
export const createKubeApiForConnectionInjectable = getInjectable({
  id: "create-kube-api-for-connection",
  instantiate: (di) => {
    const dependencies = {
      logError: di.inject(logErrorInjectionToken),
      logInfo: di.inject(logInfoInjectionToken),
      logWarn: di.inject(logWarningInjectionToken),
      setControlledTimeout: di.inject(setControlledTimeoutInjectionToken),
    };
    const debug = di.inject(isDevelopmentInjectionToken);

    return <SomeObject extends KubeObject>(
      { cluster, user, agent }: KubeConnection,
      objectConstructor: KubeObjectConstructor<SomeObject>,
      ApiClass: KubeApiClass<SomeObject> = KubeApi,
    ): KubeApi<SomeObject> => {
      const request = new KubeJsonApi(
        {
          fetch: di.inject(fetchInjectionToken),
          legacyFetch: di.inject(legacyFetchInjectable),
          createNodeFetchHeaders: di.inject(createNodeFetchHeadersInjectionToken),
          logger: di.inject(loggerInjectionToken),
        },
        {
          serverAddress: cluster.server,
          debug,
          // The token is looked up in here, not once outside, so that a function can give a new
          // one after the old has expired. Without a token, no authorization header is added,
          // which suits users known by their certificate.
          getRequestOptions: async () => {
            const { token } = user;

            return token
              ? {
                  headers: {
                    authorization: `Bearer ${typeof token === "function" ? await token() : token}`,
                  },
                }
              : {};
          },
        },
        { dispatcher: agent ?? createAgent({ cluster, user }) } as object,
      );

      return new ApiClass(dependencies, { objectConstructor, request });
    };
  },
});

/**
 * Used only where the connection brings no agent; with one, the TLS settings above have no effect
 * here. Spreading `undefined` or `false` adds no key, so without `caData` Node's default
 * authorities apply.
 */
const createAgent = ({ cluster, user }: KubeConnection) =>
  new Agent({
    connect: {
      ...(cluster.skipTLSVerify && { rejectUnauthorized: false }),
      ...(cluster.caData && { ca: cluster.caData }),
      ...(user.clientCertificateData && { cert: user.clientCertificateData }),
      ...(user.clientKeyData && { key: user.clientKeyData }),
    },
  });
