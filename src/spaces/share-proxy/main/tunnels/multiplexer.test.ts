import { once } from "node:events";
import { setTimeout } from "node:timers/promises";
import { pack, unpack } from "msgpackr";
import { expect, it, onTestFinished, vi } from "vitest";
import { QuarnMplex, QuarnMplexClient, type Stream } from "./multiplexer.ts";

const open = () => {
  const client = new QuarnMplexClient();
  const sent: { readonly id: number; readonly type: string; readonly data?: Buffer }[] = [];
  client.on("data", (frame) => sent.push(unpack(frame)));

  return { client, sent };
};

const summarize = (sent: readonly { readonly id: number; readonly type: string }[]) =>
  sent.map(({ id, type }) => `${type} ${id}`).join(", ");

it("frames what streams send, and closes each once", async () => {
  const { client, sent } = open();
  const stream = client.openStream();
  stream.write("hello");
  await expect.poll(() => sent.length).toBe(2);
  expect(sent).toEqual([
    { id: 1, type: "open", data: null },
    { id: 1, type: "data", data: Buffer.from("hello") },
  ]);

  client.write(pack({ id: 1, type: "data", data: Buffer.from("good") }));
  client.write(pack({ id: 1, type: "data", data: Buffer.from("bye") }));
  client.write(pack({ id: 1, type: "close" }));
  client.write(pack({ id: 1, type: "data", data: Buffer.from("late") }));
  expect(Buffer.concat(await stream.toArray()).toString()).toBe("goodbye");
  expect(client.openStream().id).toBe(2);
  await expect.poll(() => summarize(sent)).toBe("open 1, data 1, close 1, open 2");
});

it("lets streams take turns", async () => {
  const { client, sent } = open();
  const [busy, quick] = [client.openStream(), client.openStream()];

  for (let count = 0; count < 20; count += 1) {
    busy.write(Buffer.alloc(60_000));
  }

  quick.write("quick");
  await expect.poll(() => sent.length).toBe(23);
  expect(sent.findIndex(({ id, type }) => id === 2 && type === "data")).toBeLessThan(6);
});

it("reads no more while too much waits for one stream, and then goes on", async () => {
  const streams: Stream[] = [];
  const multiplexer = new QuarnMplex((stream) => streams.push(stream));
  multiplexer.mostWaiting = 100_000;
  multiplexer.resume();
  multiplexer.write(pack({ id: 7, type: "open" }));
  let taken = 0;

  for (let count = 0; count < 10; count += 1) {
    const data = Buffer.alloc(50_000);
    multiplexer.write(pack({ id: 7, type: "data", data }), () => (taken += 1));
  }

  await setTimeout(10);
  expect(taken).toBe(2);
  streams[0]?.resume();
  await expect.poll(() => taken).toBe(10);
});

it("receives also while the link takes nothing", async () => {
  const client = new QuarnMplexClient();
  const stream = client.openStream();

  for (let count = 0; count < 5; count += 1) {
    client.write(pack({ id: 0, type: "ping" }));
  }

  client.write(pack({ id: 1, type: "data", data: Buffer.from("answer") }));
  await expect.poll(() => String(stream.read())).toBe("answer");
});

it("ends without a pong, and not as long as anything else arrives", async () => {
  vi.useFakeTimers();
  onTestFinished(() => {
    vi.useRealTimers();
  });
  const { client } = open();
  const stream = client.openStream();
  const failed = once(stream, "error");
  const onTimeout = vi.fn();
  client.on("timeout", onTimeout);
  client.enableKeepAlive();

  vi.advanceTimersByTime(10_000);
  client.write(pack({ id: 1, type: "data", data: Buffer.from("busy") }));
  vi.advanceTimersByTime(3_900);
  expect(onTimeout).not.toHaveBeenCalled();
  vi.advanceTimersByTime(200);
  expect(onTimeout).toHaveBeenCalledOnce();
  await expect(failed).resolves.toMatchObject([{ message: "The tunnel is closed" }]);
});

it("gives a link that it has held up itself as long to come back to life", async () => {
  vi.useFakeTimers();
  onTestFinished(() => {
    vi.useRealTimers();
  });
  const { client } = open();
  client.mostWaiting = 100_000;
  const stream = client.openStream();
  stream.on("error", () => {});
  const onTimeout = vi.fn();
  client.on("timeout", onTimeout);
  client.enableKeepAlive();

  for (let count = 0; count < 3; count += 1) {
    client.write(pack({ id: 1, type: "data", data: Buffer.alloc(50_000) }));
  }

  await vi.advanceTimersByTimeAsync(29_000);
  stream.resume();
  await vi.advanceTimersByTimeAsync(0);
  await vi.advanceTimersByTimeAsync(28_000);
  expect(onTimeout).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(6_000);
  expect(onTimeout).toHaveBeenCalledOnce();
});

it("tells streams that they wait for one that nobody reads, as soon as nothing is left for them", async () => {
  vi.useFakeTimers();
  onTestFinished(() => {
    vi.useRealTimers();
  });
  const { client } = open();
  client.mostWaiting = 100_000;
  const [unread, other] = [client.openStream(), client.openStream()];
  const onStarved = vi.fn();
  other.on("starved", onStarved);
  client.write(pack({ id: 2, type: "data", data: Buffer.from("first") }));

  for (let count = 0; count < 3; count += 1) {
    client.write(pack({ id: 1, type: "data", data: Buffer.alloc(50_000) }));
  }

  await vi.advanceTimersByTimeAsync(6_000);
  expect(onStarved).not.toHaveBeenCalled();
  other.resume();
  await vi.advanceTimersByTimeAsync(5_000);
  expect(onStarved).toHaveBeenCalledOnce();
  unread.resume();
  await vi.advanceTimersByTimeAsync(20_000);
  expect(onStarved).toHaveBeenCalledOnce();
});
