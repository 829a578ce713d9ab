/*
 * Reads pages from a real HTTP server on the loopback address, through the main and window fetch
 * features in connected processes. The server logs each path in requests, which lets the tests
 * tell a cached page from a loaded one and prove that a redirect was not followed. All tests share
 * one reader and thus one cache, so each uses paths of its own.
 */
import { once } from "node:events";
import { createServer, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { afterAll, beforeAll, expect, it } from "vitest";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { fetchMainFeature } from "#core/fetch/main/feature.ts";
import { fetchWindowFeature } from "#core/fetch/page/feature.ts";
import { connectProcesses } from "#testing/main/connected-processes.ts";
import * as webPages from "./page/web-pages.ts";

let server: Server;
let address: string;
let requests: string[] = [];
/**
 * Counts the endless responses that are still open, to show that the reader lets go of them.
 */
let endlessCount = 0;
let read: (path: string) => Promise<string>;

const targets: Readonly<Record<string, string>> = {
  "/to-loopback": "/secret",
  "/to-private": "http://192.168.0.1/admin",
  "/to-file": "file:///etc/passwd",
};

beforeAll(async () => {
  server = createServer(({ url = "" }, response) => {
    requests.push(url);

    // The path is logged before the branches are tried, so the first request for /broken finds
    // itself once in the list and fails, and the second finds two and succeeds.
    if (targets[url]) {
      response.writeHead(302, { location: targets[url] }).end();
    } else if (url.startsWith("/endless")) {
      response.writeHead(url.endsWith("failure") ? 500 : 200);
      const write = () => {
        // Writes until the buffer is full and write returns false; the drain event then starts it
        // again.
        while (response.write("x".repeat(100_000)));
      };
      endlessCount += 1;
      response.on("drain", write).on("close", () => {
        endlessCount -= 1;
      });
      write();
    } else if (url === "/broken" && requests.filter((each) => each === url).length === 1) {
      response.writeHead(500).end();
    } else {
      response.end(`The text of ${url}`);
    }
  });
  // Port 0 lets the system choose a free port, which is known only once the server listens.
  await once(server.listen(0, "127.0.0.1"), "listening");
  address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;

  const { window } = await connectProcesses({
    main: [fetchMainFeature],
    window: [
      getFeature({
        id: "web-pages",
        register: (di) => registerInjectablesFromModules(di, [webPages]),
        dependencies: [fetchWindowFeature],
      }),
    ],
  });
  const readPage = window.inject(webPages.createWebPageReaderInjectable)();
  read = (path) => readPage(`${address}${path}`);
});

afterAll(() => {
  // Connections that are still open would keep the server from closing.
  server.closeAllConnections();
  server.close();
});

it("loads a page once, and one that has failed again", async () => {
  requests = [];

  expect(await Promise.all([read("/page"), read("/page")])).toEqual(
    Array(2).fill("The text of /page"),
  );
  await expect(read("/broken")).rejects.toThrow("(500)");
  expect(await read("/broken")).toBe("The text of /broken");
  // One /page for two simultaneous reads shows that they share a promise; two of /broken show that
  // a failure doesn't stay in the cache.
  expect(requests).toEqual(["/page", "/broken", "/broken"]);
});

it("reads a page without an end up to a limit", async () => {
  expect(await read("/endless")).toHaveLength(8 * 1024 * 1024);
  await expect(read("/endless-failure")).rejects.toThrow("(500)");
  // The server learns of the closed connections a little later than the reader is done, hence the
  // polling.
  await expect.poll(() => endlessCount).toBe(0);
});

it.each(Object.entries(targets))("doesn't follow %s to %s, and says so", async (path, target) => {
  requests = [];

  await expect(read(path)).rejects.toThrow(`leads to "${new URL(target, address).href}"`);
  // Only the redirecting path was requested, so the refusal came before any contact with the
  // target.
  expect(requests).toEqual([path]);
});
