import { once } from "node:events";
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { Agent, get } from "node:https";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { text } from "node:stream/consumers";
import { Worker } from "node:worker_threads";
import { computed } from "mobx";
import { afterAll, beforeAll, expect, it, onTestFinished } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { type FetchInit, fetchInjectionToken } from "#core/fetch/contracts.ts";
import { environmentVariablesInjectionToken } from "#core/platform/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import type { SystemProxy } from "#desktop/main/system/system-proxy.ts";
import { allowUntrustedCAsUserPreferenceInjectionToken } from "#settings/user-preferences/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import { httpsProxyUserPreferenceInjectionToken } from "../contracts.ts";
import { configuredProxyAgentInjectionToken } from "./contracts.ts";
import { pacProxyAgentFeature } from "./feature.ts";
import {
  createAuthority,
  createCertificate,
  startHttpProxy,
  startHttpServer,
  startHttpsServer,
  startSocksProxy,
} from "./proxies.fixture.ts";
import { readSystemProxyInjectable } from "./system-proxy.ts";

const login = "me:p%40ss";

let folder: string;
let httpProxy: Awaited<ReturnType<typeof startHttpProxy>>;
let secureProxy: typeof httpProxy;
let socksProxy: Awaited<ReturnType<typeof startSocksProxy>>;
let secure: string;
let plain: string;
let unknown: string;

beforeAll(async () => {
  folder = mkdtempSync(join(tmpdir(), "proxies-"));
  const authority = await createAuthority();
  writeFileSync(join(folder, "authority.pem"), authority.cert);
  // Where Linux looks for the authorities that the user trusts.
  process.env.SSL_CERT_FILE = join(folder, "authority.pem");

  httpProxy = await startHttpProxy("me:p@ss");
  const certificate = await createCertificate(authority);
  secureProxy = await startHttpProxy("me:p@ss", certificate);
  socksProxy = await startSocksProxy();
  secure = `https://service.test:${await startHttpsServer((_, answer) => answer.end("secure"), certificate)}`;
  plain = `http://service.test:${await startHttpServer((_, answer) => answer.writeHead(302, { location: secure }).end())}`;
  unknown = `https://0.0.0.0:${await startHttpsServer((_, answer) => answer.end("unknown"), await createCertificate())}`;
});

afterAll(() => rmSync(folder, { recursive: true }));

type Settings = {
  readonly userProxy?: string;
  readonly allowUntrustedCAs?: boolean;
  readonly environment?: Readonly<Record<string, string>>;
  readonly systemProxy?: SystemProxy;
};

const createClients = ({
  userProxy,
  allowUntrustedCAs = false,
  environment = {},
  systemProxy,
}: Settings) => {
  const di = createContainer("main");
  di.permitSideEffects();
  registerFeature(di, pacProxyAgentFeature);
  substitute(
    di,
    httpsProxyUserPreferenceInjectionToken,
    Promise.resolve(computed(() => userProxy)),
  );
  substitute(
    di,
    allowUntrustedCAsUserPreferenceInjectionToken,
    computed(() => allowUntrustedCAs),
  );
  substitute(
    di,
    environmentVariablesInjectionToken,
    computed(() => environment),
  );
  substitute(di, readSystemProxyInjectable, async () => systemProxy);

  return {
    fetchText: async (address: string, init?: FetchInit) =>
      unwrapResult(await unwrapResult(await di.inject(fetchInjectionToken)(address, init)).text()),

    /** As clients do that take an agent. Also gives what the listeners of a request are told. */
    getText: async (address: string) => {
      const proxies: string[] = [];
      const agent = di.inject(configuredProxyAgentInjectionToken);
      const request = get(address, { agent }).on("proxy", ({ proxy }) => proxies.push(proxy));
      const [response] = await once(request, "response");

      return { body: await text(response), proxies };
    },
  };
};

const scriptFor = (answer: string): SystemProxy => ({
  kind: "automatic",
  address: `data:,${encodeURIComponent(`function FindProxyForURL(url, host) {
    return dnsDomainIs(host, ".test") && typeof process === "undefined" ? "${answer}" : "DIRECT";
  }`)}`,
});

const throughHttpProxy = () => ({
  requests: httpProxy.requests,
  toSecure: `CONNECT ${new URL(secure).host}`,
  toPlain: `GET ${plain}/`,
});

const throughSocksProxy = (request: string) => () => ({
  requests: socksProxy.requests,
  toSecure: request,
  toPlain: request,
});

it.each<[string, () => Settings, () => ReturnType<typeof throughHttpProxy>]>([
  [
    "the user's proxy",
    () => ({
      userProxy: `http://${login}@127.0.0.1:${httpProxy.port}`,
      systemProxy: scriptFor("PROXY 127.0.0.1:1"),
    }),
    throughHttpProxy,
  ],
  [
    "the proxy of the environment",
    () => ({
      environment: {
        HTTPS_PROXY: `http://${login}@127.0.0.1:${httpProxy.port}`,
        http_proxy: `${login}@127.0.0.1:${httpProxy.port}`,
      },
    }),
    throughHttpProxy,
  ],
  [
    "the proxy of the desktop",
    () => {
      const server = { host: "127.0.0.1", port: httpProxy.port };

      return {
        systemProxy: {
          kind: "manual",
          http: server,
          https: server,
          socks: undefined,
          login: { username: "me", password: "p@ss" },
          ignoredHosts: [],
        },
      };
    },
    throughHttpProxy,
  ],
  [
    "the secure proxy of the environment",
    () => ({ environment: { all_proxy: `https://${login}@0.0.0.0:${secureProxy.port}` } }),
    () => ({
      requests: secureProxy.requests,
      toSecure: `CONNECT ${new URL(secure).host}`,
      toPlain: `CONNECT ${new URL(plain).host}`,
    }),
  ],
  [
    "the SOCKS proxy of the environment",
    () => ({ environment: { all_proxy: `socks5h://${login}@127.0.0.1:${socksProxy.port}` } }),
    throughSocksProxy("5 me:p@ss@service.test"),
  ],
  [
    "the SOCKS proxy of a script",
    () => ({ systemProxy: scriptFor(`SOCKS4 127.0.0.1:${socksProxy.port}; DIRECT`) }),
    throughSocksProxy("4 @service.test"),
  ],
])("reaches servers through %s", async (_, getSettings, getRequests) => {
  const { fetchText, getText } = createClients(getSettings());
  const { requests, toSecure, toPlain } = getRequests();

  expect(await fetchText(plain)).toBe("secure");
  expect(requests.splice(0)).toEqual([toPlain, toSecure]);

  const { body, proxies } = await getText(secure);
  expect(body).toBe("secure");
  expect(requests.splice(0)).toEqual([toSecure]);
  expect(proxies.join()).toMatch(/\d\.0\.0\.\d/);
  expect(proxies.join()).not.toMatch(/p(@|%40)ss/);
});

it("reaches this computer without a proxy", async () => {
  const port = await startHttpServer((_, answer) => answer.end("here"));
  const { fetchText } = createClients({ userProxy: "http://127.0.0.1:1" });

  expect(await fetchText(`http://127.0.0.1:${port}`)).toBe("here");
});

it("keeps a connection for further requests", async () => {
  const port = await startHttpServer(({ socket }, answer) => answer.end(`${socket.remotePort}`));
  const { fetchText } = createClients({});
  const address = `http://0.0.0.0:${port}`;

  const first = await fetchText(address);
  // It is free a moment later.
  await expect.poll(() => fetchText(address)).toBe(first);
});

it("fails when there is no way to a server", async () => {
  const { fetchText, getText } = createClients({ systemProxy: scriptFor("QUIC 127.0.0.1:1") });

  await expect(fetchText(secure)).rejects.toThrow();
  await expect(getText(secure)).rejects.toThrow("Could not determine proxy type");
});

it("trusts the user's authorities, and others only when it is told to", async () => {
  const clients = createClients({});
  const trustful = createClients({ allowUntrustedCAs: true });
  const known = secure.replace("service.test", "0.0.0.0");

  for (const { fetchText, getText } of [clients, trustful]) {
    expect(await fetchText(known)).toBe("secure");
    expect(await getText(known)).toEqual({ body: "secure", proxies: ["DIRECT"] });
  }

  await expect(clients.fetchText(unknown)).rejects.toThrow();
  await expect(clients.getText(unknown)).rejects.toThrow("self-signed");
  expect(await trustful.fetchText(unknown)).toBe("unknown");
  expect(
    await clients.fetchText(unknown, { agent: new Agent({ rejectUnauthorized: false }) }),
  ).toBe("unknown");
  expect(await trustful.getText(unknown)).toMatchObject({ body: "unknown" });
});

it("tells what the user can do in the application about a certificate that is not trusted", async () => {
  const { fetchText, getText } = createClients({});

  for (const connect of [fetchText, getText]) {
    const error: unknown = await connect(unknown).catch((failure: unknown) => failure);

    expect(formatUnknownError(error)).toMatch(/certificate.*Preferences > Proxy$/);
    expect(formatUnknownError(error)).not.toContain("Node.js");
  }
});

it("reaches secure servers through a proxy while this process is busy", async () => {
  const servers = new Worker(new URL("./proxy-in-worker.fixture.ts", import.meta.url));
  onTestFinished(async () => void (await servers.terminate()));
  const [{ proxyPort, port }] = await once(servers, "message");
  const { getText } = createClients({
    userProxy: `http://${login}@127.0.0.1:${proxyPort}`,
    allowUntrustedCAs: true,
  });

  for (let time = 0; time < 10; time += 1) {
    const answer = getText(`https://service.test:${port}`);
    setImmediate(() => {
      const end = performance.now() + 10;
      while (performance.now() < end) {}
    });

    expect((await answer).body).toBe("secure");
  }
});
