import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { PacProxyAgent, type PacProxyAgentOptions } from "./pac-proxy-agent.ts";

const getProxyString = vi.fn<PacProxyAgent["getProxyString"]>();
const logWarning = vi.fn();

const createAgent = (options?: PacProxyAgentOptions) =>
  new PacProxyAgent({ getProxyString, getProxyForUrl: () => "" }, options, { logWarning });

const origin = "https://example.com";

beforeEach(() => {
  vi.useFakeTimers({ toFake: ["Date"] });
});

afterEach(() => {
  vi.useRealTimers();
  vi.resetAllMocks();
});

it.each([
  ["PROXY 10.0.0.6:8080; DIRECT", "http://10.0.0.5:3128", "http://10.0.0.5:3128"],
  ["DIRECT", "https://10.0.0.5", "http://10.0.0.5"],
  ["DIRECT", "proxy:3128", "http://proxy:3128"],
  ["DIRECT", "10.0.0.5:3128", "http://10.0.0.5:3128"],
  ["PROXY 10.0.0.6:8080", "http://", "http://10.0.0.6:8080"],
  ["DIRECT", undefined, undefined],
  ["", undefined, undefined],
  [" ; HTTP  10.0.0.1:80;DIRECT", undefined, "http://10.0.0.1:80"],
  ["HTTPS 10.0.0.1:443", undefined, "https://10.0.0.1:443"],
  ["SOCKS5 10.0.0.1:1080", undefined, "socks://10.0.0.1:1080"],
  ["SOCKS4 10.0.0.1:1080", undefined, "socks4a://10.0.0.1:1080"],
])("takes for %j and the user's %j the proxy %j", async (proxyString, userProxyUrl, address) => {
  getProxyString.mockResolvedValue(proxyString);
  const { proxy } = await createAgent({ ...(userProxyUrl && { userProxyUrl }) }).findRoute(origin);

  expect(proxy?.address).toBe(address);
});

it.each([
  ["HTTPS proxy:1", "secret"],
  ["PROXY proxy:1", ""],
  ["SOCKS proxy:1", ""],
  ["HTTPS other:1", ""],
])(
  "keeps the password for a secure proxy from open connections and others: %j",
  async (entry, password) => {
    getProxyString.mockResolvedValue(entry);
    const getProxyForUrl = () => "https://me:secret@proxy:1";
    const { proxy } = await new PacProxyAgent({ getProxyString, getProxyForUrl }).findRoute(origin);

    expect(proxy).toMatchObject({ password });
  },
);

it.each([
  ["QUIC host:1", "Could not determine proxy type for: QUIC host:1"],
  [";", "Failed to establish a socket connection to proxies: []"],
])("fails for %j", async (proxyString, message) => {
  getProxyString.mockResolvedValue(proxyString);

  await expect(createAgent().findRoute(origin)).rejects.toThrow(message);
});

it("asks for the proxy of an IPv6 address by its origin", async () => {
  const request = { emit: vi.fn() } as never;
  await createAgent().connect(request, { secureEndpoint: true, host: "::1" } as never);

  expect(getProxyString).toHaveBeenCalledWith("https://[::1]");
});

it("keeps what the system says for a minute, and longer when the system fails", async () => {
  const agent = createAgent();
  const findEntry = async () => (await agent.findRoute(origin)).entry;

  getProxyString.mockRejectedValueOnce(new Error("no answer"));
  expect(await findEntry()).toBe("DIRECT");

  getProxyString.mockResolvedValueOnce("PROXY a:1");
  expect(await findEntry()).toBe("PROXY a:1");
  expect(await findEntry()).toBe("PROXY a:1");
  expect(getProxyString).toHaveBeenCalledTimes(2);

  vi.advanceTimersByTime(60_001);
  getProxyString.mockRejectedValueOnce(new Error("no answer"));
  expect(await findEntry()).toBe("PROXY a:1");

  getProxyString.mockResolvedValueOnce("PROXY b:1");
  expect(await findEntry()).toBe("PROXY b:1");
});

it("goes on with the given values when others can't be had, and logs no password", async () => {
  getProxyString.mockResolvedValue("PROXY a:1");
  const fail = () => Promise.reject(new Error("not there"));

  const route = await createAgent({
    ca: "certificate",
    getLazyCa: fail,
    getLazyRejectUnauthorized: fail,
    getLazyUserProxyUrl: async () => "me:secret@proxy:port",
  }).findRoute(origin);

  expect(route).toMatchObject({ entry: "PROXY a:1", security: { ca: ["certificate"] } });
  expect(route.security).not.toHaveProperty("rejectUnauthorized");
  expect(logWarning.mock.calls).toEqual([
    ["[PacProxyAgent]: Failed to parse user proxy URL, falling back to system proxy"],
    [
      "[PacProxyAgent]: Failed to load CA certificates, falling back to static option",
      expect.any(Error),
    ],
    [
      "[PacProxyAgent]: Failed to load the certificate-trust setting, keeping verification strict",
      expect.any(Error),
    ],
  ]);
});
