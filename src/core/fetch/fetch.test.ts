import { once } from "node:events";
import { createServer, type RequestListener, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { text } from "node:stream/consumers";
import { setTimeout } from "node:timers/promises";
import { afterAll, beforeAll, describe, expect, it } from "vitest";
import type { Container } from "#core/container/di.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { connectProcesses } from "#testing/main/connected-processes.ts";
import {
  fetchInjectionToken,
  fetchTextOrHtmlAsMarkdownInjectionToken,
  htmlToMarkdownInjectable,
  StatusCodeError,
} from "./contracts.ts";
import { fetchMainFeature } from "./main/feature.ts";
import { fetchWindowFeature } from "./page/feature.ts";

const article = `<nav>Home</nav><article><h2>Pods</h2>
  <p>${"A pod runs containers, and shares their network. ".repeat(20)}</p>
  <p><img src="data:image/png;base64,AAAA" alt="dot"><b>Small</b></p></article>`;

const cutOff =
  (status: number): RequestListener =>
  async (_request, response) => {
    response.writeHead(status, { "content-length": 100 }).write("first half");
    await setTimeout(50);
    response.destroy();
  };

let downloads = 0;

const answers: Readonly<Record<string, RequestListener>> = {
  "/reason": (_request, response) =>
    response.writeHead(404).end('{"message":"not here","reason":"NotFound"}'),
  "/message": (_request, response) => response.writeHead(404).end('{"message":"not here"}'),
  "/text": (_request, response) => response.writeHead(404).end("<h1>Sorry</h1>"),
  "/empty": (_request, response) => response.writeHead(204).end(),
  "/echo": async (request, response) =>
    response.end(JSON.stringify({ headers: request.headers, body: await text(request) })),
  "/cut": cutOff(200),
  "/cut-reason": cutOff(404),
  "/never": () => {},
  "/endless": (_request, response) => {
    downloads += 1;
    response.on("close", () => {
      downloads -= 1;
    });
    response.write("line");
  },
  "/page": (_request, response) =>
    response
      .writeHead(200, { "content-type": "text/html" })
      .end(`<!doctype html><html><body>${article}</body></html>`),
  "/short-page": (_request, response) =>
    response
      .writeHead(200, { "content-type": "Text/HTML; charset=utf-8" })
      .end(`<!doctype html>${article}`),
};

let server: Server;
let address: string;
let processes: Readonly<Record<"main" | "window", Container>>;

beforeAll(async () => {
  server = createServer((request, response) => answers[request.url ?? ""]?.(request, response));
  await once(server.listen(0, "127.0.0.1"), "listening");
  address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  processes = await connectProcesses({ main: [fetchMainFeature], window: [fetchWindowFeature] });
});

afterAll(() => {
  server.closeAllConnections();
  server.close();
});

describe.each(["main", "window"] as const)("fetch in %s", (name) => {
  const fetch = (path: string, init?: RequestInit) =>
    processes[name].inject(fetchInjectionToken)(`${address}${path}`, init);

  it.each([
    ["/reason", () => "(NotFound) not here"],
    ["/message", () => " not here"],
    ["/text", () => `Failed to POST "${address}/text": Not Found (404)`],
    ["/cut-reason", () => `Failed to POST "${address}/cut-reason": Not Found (404)`],
  ])("tells why the server failed at %s", async (path, getMessage) => {
    const answer = await fetch(path, { method: "post" });

    expect(answer).toMatchObject({
      isOk: false,
      error: { status: 404, method: "POST", pathname: `${address}${path}`, message: getMessage() },
    });
    expect(answer).toHaveProperty("error", expect.any(StatusCodeError));
  });

  it("takes an answer without a body", async () => {
    const response = unwrapResult(await fetch("/empty"));

    expect(response.status).toBe(204);
    expect(await response.text()).toEqual({ isOk: true, value: "" });
  });

  it.each<[string | undefined, NonNullable<RequestInit["body"]>, string, string]>([
    ["text/css", "ü", "text/css; charset=utf-8", "ü"],
    ["text/css;charset=latin1", "ü", "text/css; charset=utf-8", "ü"],
    ["application/json", "{}", "application/json", "{}"],
    [undefined, "a", "text/plain; charset=utf-8", "a"],
    [
      "application/json",
      new URLSearchParams({ a: "b c" }),
      "application/x-www-form-urlencoded;charset=UTF-8",
      "a=b+c",
    ],
  ])("sends a body of the type %s", async (given, body, type, sent) => {
    const response = unwrapResult(
      await fetch("/echo", {
        method: "POST",
        body,
        headers: { "X-Test": "1", ...(given && { "content-type": given }) },
      }),
    );

    expect(unwrapResult(await response.json())).toMatchObject({
      body: sent,
      headers: {
        "content-type": type,
        "content-length": String(Buffer.byteLength(sent)),
        "x-test": "1",
      },
    });
  });

  it.each(["text", "json", "arrayBuffer"] as const)(
    "fails to read a download that was cut off as %s",
    async (read) => {
      const response = unwrapResult(await fetch("/cut"));

      expect(await response[read]()).toMatchObject({ isOk: false, error: expect.any(Error) });
    },
  );

  it("ends the stream of a download that was cut off with the error", async () => {
    const stream = unwrapResult(await fetch("/cut")).stream();

    expect(String(Buffer.from((await stream.next()).value as Uint8Array))).toBe("first half");
    expect(await stream.next()).toMatchObject({ done: true, value: { isOk: false } });
  });

  it("ends a download that nobody reads any more", async () => {
    for await (const _ of unwrapResult(await fetch("/endless")).stream()) {
      expect(downloads).toBe(1);
      break;
    }

    await expect.poll(() => downloads).toBe(0);
  });

  it("fails when it is aborted, before the answer and within it", async () => {
    expect(await fetch("/never", { signal: AbortSignal.timeout(20) })).toMatchObject({
      isOk: false,
      error: { name: "TimeoutError" },
    });

    const controller = new AbortController();
    const response = unwrapResult(await fetch("/cut", { signal: controller.signal }));
    controller.abort();
    expect(await response.text()).toMatchObject({ isOk: false, error: { name: "AbortError" } });
  });

  it("fails without throwing when nobody answers, and when the request makes no sense", async () => {
    expect(await fetch("/echo", { headers: { "no name": "" } })).toMatchObject({ isOk: false });
    expect(await processes[name].inject(fetchInjectionToken)("http://127.0.0.1:1/")).toMatchObject({
      isOk: false,
    });
  });

  it.each(["/page", "/short-page"])("reads %s as Markdown", async (path) => {
    const read = processes[name].inject(fetchTextOrHtmlAsMarkdownInjectionToken);
    const markdown = await read(`${address}${path}`);

    expect(markdown).toMatch(/^Pods\n-+\n\nA pod runs containers/);
    expect(markdown).toMatch(/\n\n\*\*Small\*\*$/);
  });
});

it("gives up on a page that would keep main from everything else", async () => {
  const convert = processes.main.inject(htmlToMarkdownInjectable);

  await expect(convert("<html ".repeat(500_000))).rejects.toThrow("timed out");
});
