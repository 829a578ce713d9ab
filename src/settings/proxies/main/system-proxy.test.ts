import { computed } from "mobx";
import { expect, it, onTestFinished, vi } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { environmentVariablesInjectionToken } from "#core/platform/contracts.ts";
import type { SystemProxy } from "#desktop/main/system/system-proxy.ts";
import { substitute } from "#testing/overrides.ts";
import { resolveSystemProxyInjectionToken } from "../contracts.ts";
import { systemProxyMainFeature } from "./feature.ts";
import { startHttpServer } from "./proxies.fixture.ts";
import { readSystemProxyInjectable } from "./system-proxy.ts";

const createResolver = (
  environment: Readonly<Record<string, string>>,
  systemProxy?: SystemProxy,
) => {
  const di = createContainer("main");
  di.permitSideEffects();
  registerFeature(di, systemProxyMainFeature);
  substitute(
    di,
    environmentVariablesInjectionToken,
    computed(() => environment),
  );
  substitute(di, readSystemProxyInjectable, async () => systemProxy);

  return di.inject(resolveSystemProxyInjectionToken);
};

const resolve = (address: string, ...settings: Parameters<typeof createResolver>) =>
  createResolver(...settings)(address);

it.each([
  ["https://a.com", {}, "DIRECT"],
  ["https://a.com", { https_proxy: "http://me:secret@10.0.0.5:3128" }, "HTTP 10.0.0.5:3128"],
  ["http://a.com", { https_proxy: "http://10.0.0.5:3128" }, "DIRECT"],
  ["http://a.com", { ALL_PROXY: "socks5://10.0.0.5:1080" }, "SOCKS5 10.0.0.5:1080"],
  ["https://a.com", { HTTPS_PROXY: "10.0.0.5:3128" }, "HTTP 10.0.0.5:3128"],
])("resolves %s with the environment %j as %s", async (address, environment, answer) => {
  expect(await resolve(address, environment)).toBe(answer);
});

it.each([
  ["a.com", ["a.com", "b.a.com"], ["aa.com", "com"]],
  ["x, *.A.com .b.com", ["c.a.com", "c.b.com"], ["b.c"]],
  ["a.com,b.com.,", ["a.com.", "b.com", "b.com."], ["c.com."]],
  ["10.0.0.0/8,::1", ["10.1.2.3", "[::1]"], ["11.1.2.3", "[::2]", "10.com"]],
  ["10.0.0.0/255.0.0.0,a.com", ["a.com"], ["10.1.2.3"]],
  ["*", ["a.com", "10.1.2.3"], []],
])("leaves out the hosts in %j", async (no_proxy, excluded, others) => {
  const ask = (host: string) => resolve(`https://${host}`, { no_proxy, https_proxy: "http://p:1" });

  expect(await Promise.all(excluded.map(ask))).toEqual(excluded.map(() => "DIRECT"));
  expect(await Promise.all(others.map(ask))).toEqual(others.map(() => "HTTP p:1"));
});

it("follows what the user has set for the desktop", async () => {
  const server = (host: string) => ({ host, port: 1 });
  const settings = {
    kind: "manual",
    http: server("plain"),
    https: undefined,
    socks: server("socks"),
    login: undefined,
    ignoredHosts: ["corp"],
  } as const;

  expect(await resolve("http://a.com", {}, settings)).toBe("PROXY plain:1");
  expect(await resolve("https://a.com", {}, settings)).toBe("SOCKS5 socks:1");
  expect(await resolve("https://wiki.corp", {}, settings)).toBe("DIRECT");
});

const resolveByScript = (address: string, body: string) => {
  const script = `function FindProxyForURL(url, host) { ${body} }`;
  const settings = { kind: "automatic", address: `data:,${encodeURIComponent(script)}` } as const;

  return resolve(address, {}, settings);
};

it("tells proxy scripts no secrets of an address", async () => {
  const address = "https://me:secret@a.com:8443/path?token=secret";

  expect(await resolveByScript(address, "return url")).toBe("https://a.com:8443/");
});

it.each([
  ["never ends", "for (;;);", "interrupted"],
  ["wants all memory", "for (const all = [];;) all.push(new Array(1e6).fill(all));", "memory"],
  ["reaches for Node.js", "return process.env.HOME;", "process"],
])("survives a proxy script that %s", async (_, body, message) => {
  // A clock that is the same on slow machines: it ticks whenever somebody looks.
  let time = 0;
  const clock = vi.spyOn(performance, "now").mockImplementation(() => time++);
  onTestFinished(() => clock.mockRestore());

  await expect(resolveByScript("https://a.com", body)).rejects.toThrow(message);
  // Main does nothing else meanwhile.
  expect(time).toBeLessThan(9_000);
});

it("tells no password when the environment holds an invalid address", async () => {
  const failure = await resolve("https://a.com", { all_proxy: "http://me:secret@a:b" }).catch(
    (error) => error,
  );

  expect(failure).toBeInstanceOf(Error);
  expect(JSON.stringify({ ...failure, message: failure.message })).not.toContain("secret");
});

it.each([
  ["is there", 200, "PROXY a:1"],
  ["can't be had", 503, undefined],
])("asks the network now and then for its proxy script, when that %s", async (_, status, proxy) => {
  vi.useFakeTimers({ toFake: ["performance"] });
  onTestFinished(() => void vi.useRealTimers());
  let requests = 0;
  const port = await startHttpServer((_request, response) => {
    requests++;
    response.writeHead(status).end('function FindProxyForURL() { return "PROXY a:1"; }');
  });
  const askFor = createResolver({}, { kind: "automatic", address: `http://127.0.0.1:${port}` });
  const ask = (host: string) => askFor(`https://${host}`).catch(() => undefined);

  expect(await Promise.all([ask("a.com"), ask("b.com")])).toEqual([proxy, proxy]);
  expect([await ask("c.com"), requests]).toEqual([proxy, 1]);

  vi.advanceTimersByTime(60_000);
  expect([await ask("a.com"), requests]).toEqual([proxy, 2]);
});
