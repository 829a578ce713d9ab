import { Readable } from "node:stream";
import type { ReadableStream, ReadableStreamDefaultReader } from "node:stream/web";

/**
 * Gives a web stream, such as the body of an answer, to what reads streams of Node.js. Closing it
 * leaves the rest of the web stream to others, destroying it cancels the web stream.
 */
export class ReadableWebToNodeStream extends Readable {
  bytesRead = 0;
  released = false;

  readonly #reader: ReadableStreamDefaultReader<Uint8Array>;
  #pendingRead: Promise<unknown> | undefined;

  constructor(stream: ReadableStream<Uint8Array>) {
    super();
    this.#reader = stream.getReader();
  }

  override async _read(): Promise<void> {
    if (this.released) {
      this.push(null);
      return;
    }

    try {
      const read = this.#reader.read();
      this.#pendingRead = Promise.allSettled([read]);
      const { done, value } = await read;

      if (done || this.released) {
        this.push(null);
        return;
      }

      this.bytesRead += value.length;
      this.push(value);
    } catch (error) {
      if (this.released) {
        this.push(null);
      } else {
        this.destroy(error as Error);
      }
    }
  }

  override _destroy(error: Error | null, callback: (error: Error | null) => void): void {
    if (!this.released) {
      // It fails where the web stream has, which is known by then.
      this.#reader.cancel(error).catch(() => {});
    }

    callback(error);
  }

  async waitForReadToComplete(): Promise<void> {
    await this.#pendingRead;
  }

  async syncAndRelease(): Promise<void> {
    this.released = true;
    await this.waitForReadToComplete();
    this.#reader.releaseLock();
  }

  close(): Promise<void> {
    return this.syncAndRelease();
  }
}
