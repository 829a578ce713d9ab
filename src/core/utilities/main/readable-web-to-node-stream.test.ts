/*
 * Tests `ReadableWebToNodeStream` against a web stream that each test feeds, ends or fails by
 * hand. The cases differ in who stops first: the web stream, `close`, which gives the reader back,
 * or `destroy`, which cancels the source.
 */
import { text } from "node:stream/consumers";
import { describe, expect, it, vi } from "vitest";
import { ReadableWebToNodeStream } from "./readable-web-to-node-stream.ts";

const open = () => {
  let controller: ReadableStreamDefaultController<Uint8Array> | undefined;
  const cancel = vi.fn();
  const web = new ReadableStream<Uint8Array>({
    start: (given) => {
      // `start` runs inside the constructor, so the controller is there before `open` returns.
      controller = given;
    },
    cancel,
  });

  return {
    web,
    cancel,
    // Pages and Node.js differ in what they call a stream.
    node: new ReadableWebToNodeStream(web as never),
    send: (chunk: string) => controller?.enqueue(Buffer.from(chunk)),
    end: () => controller?.close(),
    fail: (error: Error) => controller?.error(error),
  };
};

describe("ReadableWebToNodeStream", () => {
  it("passes on all chunks", async () => {
    const { node, send, end } = open();
    send("Grö");
    send("ße");
    end();

    expect(await text(node)).toBe("Größe");
    // Bytes, not characters: "ö" and "ß" take two each in UTF-8, so 4 and 3 make 7.
    expect(node.bytesRead).toBe(7);
  });

  it("fails when the web stream does, so that half a download is none", async () => {
    const { node, send, fail } = open();
    const reading = text(node);
    send("half");
    // A web stream that fails drops the chunks still queued, so the test waits until this one has
    // been read.
    await vi.waitFor(() => expect(node.bytesRead).toBe(4));
    fail(new Error("connection lost"));

    await expect(reading).rejects.toThrow("connection lost");
  });

  it.each(["end", "fail"] as const)(
    "just ends after it was closed, should a read %s",
    async (how) => {
      const stream = open();
      const reading = text(stream.node);
      stream.send("first");
      await vi.waitFor(() => expect(stream.node.bytesRead).toBe(5));

      // Not awaited yet: `close` waits for the read under way, which settles only when the next
      // line ends or fails the web stream.
      const closing = stream.node.close();
      stream[how](new Error("connection lost"));
      await closing;

      expect(await reading).toBe("first");
      expect(stream.web.locked).toBe(false);
    },
  );

  it("leaves the rest of the web stream to others once it is closed", async () => {
    const { node, web, send, end, cancel } = open();
    await node.close();
    send("rest");
    end();

    expect(await text(node)).toBe("");
    // A new reader can be taken only because `close` has released the lock.
    expect(await new Response(web).text()).toBe("rest");
    expect(cancel).not.toHaveBeenCalled();
  });

  it("cancels the web stream when it is destroyed", async () => {
    const { node, cancel } = open();
    node.resume();
    node.destroy();

    await vi.waitFor(() => expect(cancel).toHaveBeenCalledOnce());
  });
});
