/*
 * Tests how a port is read from a program's output and how ports are waited for, with real sockets
 * and streams. Each test gets a freshly connected main and window. Reading from a stream is tried
 * in main only, while the waiting runs in both, so the window's way through main is covered too.
 */
import { once } from "node:events";
import { createServer } from "node:net";
import { PassThrough } from "node:stream";
import { beforeEach, describe, expect, it } from "vitest";
import { connectProcesses } from "#testing/main/connected-processes.ts";
import {
  getPortFromStreamInjectionToken,
  waitUntilPortIsFreeInjectionToken,
  waitUntilPortIsUsedInjectionToken,
} from "./contracts.ts";
import { execMainFeature } from "./main/feature.ts";
import { execWindowFeature } from "./page/feature.ts";

let processes: Awaited<ReturnType<typeof connectProcesses>>;

beforeEach(async () => {
  processes = await connectProcesses({ main: [execMainFeature], window: [execWindowFeature] });
});

describe("the port that a program tells", () => {
  // With the flag "g" the expression remembers where its last match ended, and all these tests
  // share it. With "m" a line may start anywhere in a chunk.
  const lineRegex = /^listening on (?<address>.+)/gm;

  const readPort = (stream: PassThrough, signal = new AbortController().signal) =>
    processes.main.inject(getPortFromStreamInjectionToken)({
      stream,
      lineRegex,
      signal,
    });

  // Covers an IPv6 address in brackets, spaces around the address and the highest port there is.
  it.each([
    ["127.0.0.1:8080", 8080],
    [" [::1]:65535 ", 65535],
  ])("is read from %o", async (address, port) => {
    const stream = new PassThrough();
    const reading = readPort(stream);
    stream.write("starting\n");
    // Lets the first chunk be read by itself, so the port is found in a later one.
    await new Promise(setImmediate);
    stream.write(`listening on ${address}\n`);

    expect(await reading).toEqual({ isOk: true, value: port });
    // The stream goes on after the port is found, so the reader must have let go of it.
    expect(stream.listenerCount("data")).toBe(0);
  });

  // An address without a port fails at once, while text without any address fails only when the
  // stream ends.
  it.each([
    ["listening on nothing\n", '"nothing" has no port'],
    ["broken\n", "Failed to find port due to stream closing before being found."],
  ])("is missed in %o", async (text, message) => {
    const stream = new PassThrough();
    const reading = readPort(stream);
    stream.end(text);

    expect(await reading).toMatchObject({ error: { logLines: [text], cause: { message } } });
  });

  it("is not waited for after an abort", async () => {
    const reason = new Error("too slow");

    // Nothing is ever written to this stream, so only the abort can end the reading. Its reason is
    // kept as the cause of the abort error.
    expect(await readPort(new PassThrough(), AbortSignal.abort(reason))).toMatchObject({
      error: { logLines: [], cause: { name: "AbortError", cause: reason } },
    });
  });
});

it.each(["main", "window"] as const)(
  "waits in %s until a port is used, then free",
  async (name) => {
    const di = processes[name];
    // Port 0 lets the system choose a free one, so the test doesn't depend on a fixed number.
    const server = createServer().listen(0, "127.0.0.1");
    await once(server, "listening");
    const { port } = server.address() as { readonly port: number };
    const request = { port, intervalMs: 20, signal: new AbortController().signal };
    // Frees the port again, so that the waiting starts with connections being refused.
    server.close();

    const used = di.inject(waitUntilPortIsUsedInjectionToken)(request);
    // At an interval of 20 ms, several probes are refused in these 100 ms before one connects.
    setTimeout(() => server.listen(port, "127.0.0.1"), 100);
    expect(await used).toMatchObject({ isOk: true });

    const controller = new AbortController();
    // The server still listens, so this waiting can't succeed and has to be ended by the abort.
    const free = di.inject(waitUntilPortIsFreeInjectionToken)({
      ...request,
      signal: controller.signal,
    });
    setTimeout(() => controller.abort(), 50);
    expect(await free).toMatchObject({ error: { name: "AbortError" } });

    // Only once nobody is connected any more.
    await new Promise((resolve) => server.close(resolve));
    expect(await di.inject(waitUntilPortIsFreeInjectionToken)(request)).toMatchObject({
      isOk: true,
    });
    // 70000 is above the highest port, 65535, so connecting throws. That has to come back as an
    // error and not as a free port.
    expect(
      await di.inject(waitUntilPortIsFreeInjectionToken)({ ...request, port: 70_000 }),
    ).toMatchObject({ isOk: false });
  },
);
