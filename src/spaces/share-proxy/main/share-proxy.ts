import type { Agent } from "node:http";
import { createServer } from "node:tls";
import { memoize } from "es-toolkit";
import { autorun, computed, observable, runInAction } from "mobx";
import { ostrelIdUserIdInjectionToken } from "#core/account/contracts.ts";
import {
  afterApplicationIsLoadedInjectionToken,
  onQuitOfBackEndInjectionToken,
} from "#core/application/contracts.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { fetchInjectionToken } from "#core/fetch/contracts.ts";
import { loggerInjectionToken } from "#core/logging/contracts.ts";
import {
  setControlledIntervalInjectionToken,
  setControlledTimeoutInjectionToken,
} from "#core/timers/contracts.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { createServerKey, makeCertificate } from "#desktop/main/pages/server-key.ts";
import { configuredProxyAgentInjectionToken } from "#settings/proxies/main/contracts.ts";
import { createAcceptedTokens } from "./accepted-tokens.ts";
import { ClusterProxy } from "./cluster-proxy.ts";
import { type ShareProxyPlace, shareProxyPlaceInjectionToken } from "./contracts.ts";
import { PresenceClient } from "./tunnels/presence-client.ts";
import { type FetchTunnelPublicKey, TunnelClient } from "./tunnels/tunnel-client.ts";
import { createWebSocketDuplex, getCreateWebSocket } from "./tunnels/web-sockets.ts";

const reconnectDelayMs = 1_000;

const timesOfTunnels = {
  attemptTimeoutMs: 10_000,
  keepaliveIntervalMs: 10_000,
  keepaliveTimeoutMs: 5_000,
  reconnectDelayMs,
  idleCooldownMs: 60_000,
};

const tunnelConnectWaitMs = 5_000;

export const acceptedTokensInjectable = make("accepted-cluster-tokens", createAcceptedTokens);

/** Gets the key of the agent in a cluster from the relay, as PEM text. Without an agent there is none. */
export const fetchTunnelPublicKeyInjectable = make(
  "fetch-tunnel-public-key",
  (di): FetchTunnelPublicKey =>
    async ({ tunnelServer, token, agent }) => {
      const response = unwrapResult(
        await di.inject(fetchInjectionToken)(
          `${tunnelServer.replace(/^ws/i, "http").replace(/\/+$/, "")}/client/public-key`,
          {
            headers: { authorization: `Bearer ${token}` },
            signal: AbortSignal.timeout(timesOfTunnels.attemptTimeoutMs),
            agent,
          },
        ),
      );

      return unwrapResult(await response.text());
    },
);

type RunningProxy = { readonly proxy: ClusterProxy; readonly place: ShareProxyPlace };

export const runningProxyInjectable = make("running-share-proxy", () =>
  observable.box<RunningProxy | undefined>(undefined, { deep: false }),
);

/** Starts the proxy if it doesn't run yet. */
export const startShareProxyInjectable = make("start-share-proxy", (di) => {
  const logger = di.inject(loggerInjectionToken);
  const running = di.inject(runningProxyInjectable);

  return memoize(async (): Promise<void> => {
    const certificate = await makeCertificate(createServerKey(), "ostrel-share-proxy");
    const agent = di.inject(configuredProxyAgentInjectionToken) as unknown as Agent;
    const common = {
      logger,
      createWebSocket: getCreateWebSocket(agent),
      setControlledTimeout: di.inject(setControlledTimeoutInjectionToken),
    };

    const proxy = new ClusterProxy({
      certificate,
      server: createServer(certificate),
      setControlledTimeout: common.setControlledTimeout,
      setControlledInterval: di.inject(setControlledIntervalInjectionToken),
      logInfo: logger.info,
      logDebug: logger.debug,
      logError: logger.error,
      agent,
      tunnelConnectWaitMs,
      acceptedTokens: di.inject(acceptedTokensInjectable),
      getTunnelClient: (tunnelServer, token, tunnelAgent, onClose) =>
        new TunnelClient(tunnelServer, token, tunnelAgent, onClose, {
          ...common,
          ...timesOfTunnels,
          createWebSocketDuplex,
          fetchTunnelPublicKey: di.inject(fetchTunnelPublicKeyInjectable),
        }),
      getPresenceClient: (tunnelServer, token, clusterId) =>
        new PresenceClient(tunnelServer, token, clusterId, () => {}, {
          ...common,
          reconnectDelayMs,
        }),
    });
    await proxy.start();
    const place = { port: proxy.port as number, authority: certificate.cert };
    runInAction(() => running.set({ proxy, place }));
  });
});

export const shareProxyPlaceInjectable = provide(shareProxyPlaceInjectionToken, (di) => {
  const running = di.inject(runningProxyInjectable);

  return computed(() => running.get()?.place);
});

/** Lets the share proxy serve the signed-in user alone: what was open for one is not for the next. */
export const followSignedInUserInjectable = getInjectable({
  id: "let-share-proxy-follow-signed-in-user",
  injectionToken: afterApplicationIsLoadedInjectionToken,
  instantiate: (di) => ({
    run: () => {
      const running = di.inject(runningProxyInjectable);
      const userId = di.inject(ostrelIdUserIdInjectionToken);
      const acceptedTokens = di.inject(acceptedTokensInjectable);

      let userBefore: string | undefined;

      autorun(() => {
        const proxy = running.get()?.proxy;
        const user = userId.get();

        if (user !== userBefore) {
          acceptedTokens.clear();
          proxy?.pause();
          userBefore = user;
        }

        if (user) {
          proxy?.resume();
        }
      });
    },
  }),
});

export const stopShareProxyInjectable = getInjectable({
  id: "stop-share-proxy",
  injectionToken: onQuitOfBackEndInjectionToken,
  instantiate: (di) => ({ run: () => di.inject(runningProxyInjectable).get()?.proxy.stop() }),
});
