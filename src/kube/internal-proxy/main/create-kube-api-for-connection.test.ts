import { Agent } from "node:https";
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { type FetchInit, legacyFetchInjectable } from "#core/fetch/contracts.ts";
import { isDevelopmentInjectionToken } from "#core/platform/contracts.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { substitute } from "#testing/overrides.ts";
import { internalProxyFeature } from "../feature.ts";
import { createKubeApiForConnectionInjectionToken, type KubeConnection } from "./contracts.ts";
import { createKubeApiForConnectionInjectable } from "./create-kube-api-for-connection.ts";

class Ship extends KubeObject {
  static readonly kind = "Ship";
  static readonly apiBase = "/apis/example.com/v1/ships";
  static readonly namespaced = false;
}

const connect = (connection: Omit<KubeConnection, "cluster"> & Partial<KubeConnection>) => {
  const di = createContainer("main");
  registerFeature(di, internalProxyFeature);
  di.register(createKubeApiForConnectionInjectable);
  substitute(di, isDevelopmentInjectionToken, false);
  const requests: { address: string; token: string | null; agent: FetchInit["agent"] }[] = [];
  substitute(di, legacyFetchInjectable, (async (address: string, init: FetchInit = {}) => {
    const token = new Headers(init.headers).get("authorization");
    requests.push({ address, token, agent: init.agent });

    return Response.json({ kind: "Ship", apiVersion: "example.com/v1", metadata: { name: "a" } });
  }) as never);
  const api = di.inject(createKubeApiForConnectionInjectionToken)(
    { cluster: { server: "https://harbour:6443" }, ...connection },
    Ship,
  );

  return { api, requests };
};

it("asks a server by its address, with the token of the moment", async () => {
  let count = 0;
  const { api, requests } = connect({ user: { token: async () => `token-${++count}` } });

  expect((await api.get({ name: "a" }))?.getName()).toBe("a");
  await api.get({ name: "a" });

  const address = "https://harbour:6443/apis/example.com/v1/ships/a";
  expect(requests).toEqual([
    { address, token: "Bearer token-1", agent: undefined },
    { address, token: "Bearer token-2", agent: undefined },
  ]);
});

it("connects with the certificates of a connection, unless it has an agent", async () => {
  const certified = connect({
    cluster: { server: "https://harbour", skipTLSVerify: true, caData: "authority" },
    user: { clientCertificateData: "certificate", clientKeyData: "key" },
  });
  await certified.api.get({ name: "a" });
  expect(certified.requests).toMatchObject([
    {
      agent: {
        options: {
          rejectUnauthorized: false,
          ca: "authority",
          cert: "certificate",
          key: "key",
        },
      },
    },
  ]);

  const agent = new Agent();
  const { api, requests } = connect({ user: { clientKeyData: "key" }, agent });
  await api.get({ name: "a" });
  expect(requests[0]?.agent).toBe(agent);
});
