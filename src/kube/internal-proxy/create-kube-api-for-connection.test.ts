import { once } from "node:events";
import { Agent, createServer } from "node:https";
import type { AddressInfo } from "node:net";
import type { TLSSocket } from "node:tls";
import { expect, it, onTestFinished } from "vitest";
import { fetchMainFeature } from "#core/fetch/main/feature.ts";
import { fetchWindowFeature } from "#core/fetch/page/feature.ts";
import { createServerKey, makeCertificate } from "#desktop/main/pages/server-key.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { pacProxyAgentFeature } from "#settings/proxies/main/feature.ts";
import { connectProcesses } from "#testing/main/connected-processes.ts";
import { createKubeApiForConnectionInjectionToken } from "./contracts.ts";
import { internalProxyFeature } from "./feature.ts";

class Ship extends KubeObject {
  static readonly kind = "Ship";
  static readonly apiBase = "/apis/example.com/v1/ships";
  static readonly namespaced = false;
}

/** A server that names its ships after how it was asked. It has a certificate that nobody knows. */
const startHarbour = async () => {
  const certificate = await makeCertificate(createServerKey(), "harbour");
  const server = createServer(
    { ...certificate, requestCert: true, rejectUnauthorized: false },
    ({ url, headers, socket }, response) => {
      const { subject } = (socket as TLSSocket).getPeerCertificate();
      const name = [url, headers.authorization, subject?.CN].join();
      response.end(
        JSON.stringify({ kind: "Ship", apiVersion: "example.com/v1", metadata: { name } }),
      );
    },
  );
  await once(server.listen(0, "127.0.0.1"), "listening");
  onTestFinished(() => {
    server.closeAllConnections();
    server.close();
  });

  return {
    server: `https://127.0.0.1:${(server.address() as AddressInfo).port}`,
    caData: certificate.cert,
  };
};

it.each(["main", "window"] as const)("asks a server by its address from %s", async (place) => {
  const processes = await connectProcesses({
    main: [fetchMainFeature, pacProxyAgentFeature, internalProxyFeature],
    window: [fetchWindowFeature, internalProxyFeature],
  });
  const createApi = processes[place].inject(createKubeApiForConnectionInjectionToken);
  const { server, caData } = await startHarbour();
  const user = await makeCertificate(createServerKey(), "captain");
  let count = 0;
  const api = createApi(
    {
      cluster: { server, caData },
      user: {
        token: async () => `token-${++count}`,
        clientCertificateData: user.cert,
        clientKeyData: user.key,
      },
    },
    Ship,
  );

  const path = "/apis/example.com/v1/ships/a";
  expect((await api.get({ name: "a" }))?.getName()).toBe(`${path},Bearer token-1,captain`);
  expect((await api.get({ name: "a" }))?.getName()).toBe(`${path},Bearer token-2,captain`);

  const ask = (connection: object) =>
    createApi({ cluster: { server }, user: {}, ...connection }, Ship).get({ name: "a" });

  await expect(ask({})).rejects.toThrow();
  expect(await ask({ cluster: { server, skipTLSVerify: true } })).toBeDefined();
  expect(await ask({ agent: new Agent({ ca: caData }) })).toBeDefined();
});
