import { Duplex, Transform, type TransformCallback } from "node:stream";
import { Packr, Unpackr } from "msgpackr";
import { DRRQueue } from "#core/utilities/concurrency/drr-queue.ts";
import { isObject } from "#core/utilities/values/defined.ts";

type FrameType = "open" | "data" | "close" | "ping" | "pong";

type Frame = {
  /** Of the stream. Pings and pongs have 0. */
  readonly id: number;
  readonly type: FrameType;
  readonly data?: Uint8Array | null;
};

// The other end knows maps with text keys, and no extensions of ours.
const packr = new Packr({ useRecords: false, variableMapSize: true });
// What waits for a slow reader would otherwise keep all that came with it in one message.
const unpackr = new Unpackr({ useRecords: false, copyBuffers: true });

const readFrame = (chunk: Buffer): Frame => {
  const frame: unknown = unpackr.unpack(chunk);

  if (!isObject(frame)) {
    throw new Error("The tunnel sent what is no frame");
  }

  return frame as Frame;
};

/** What waits to be sent, with what is to be told once it has left, or never will. */
type SendItem = {
  readonly id: string;
  readonly data: Buffer;
  readonly size: number;
  readonly onSent?: (error?: Error) => void;
};

/** In milliseconds. No network waits longer before it tries a link again that took nothing. */
const longestSilence = 120_000;

/** In milliseconds. Who reads at all has taken what waits for him by then, also on a busy machine. */
const longestWaitForReader = 5_000;

const closedError = () => new Error("The tunnel is closed");

/** One of the connections that share a link. Emits "starved" when it gets nothing since nobody reads another. */
export class Stream extends Duplex {
  readonly id: number;
  readonly #multiplexer: QuarnMplex;
  #isClosing = false;

  constructor(id: number, multiplexer: QuarnMplex) {
    super({ emitClose: true });
    this.id = id;
    this.#multiplexer = multiplexer;
  }

  openStream(data?: Uint8Array): void {
    this.#send("open", data);
  }

  override _read(): void {
    this.#multiplexer.continueReading();
  }

  override _write(chunk: Buffer, _encoding: string, callback: (error?: Error) => void): void {
    this.#send("data", chunk, callback);
  }

  override _final(callback: (error?: Error) => void): void {
    this.#sendClose();
    callback();
  }

  override _destroy(error: Error | null, callback: (error: Error | null) => void): void {
    this.#sendClose();
    this.#multiplexer.continueReading();
    callback(error);
  }

  #sendClose() {
    if (!this.#isClosing) {
      this.#isClosing = true;
      this.#send("close");
    }
  }

  #send(type: FrameType, data?: Uint8Array, onSent?: SendItem["onSent"]) {
    this.#multiplexer.pushToQueue({
      id: String(this.id),
      data: packr.pack({ id: this.id, type, data: data ?? null }),
      size: data?.length || 1,
      ...(onSent && { onSent }),
    });
  }
}

type StreamListener = (stream: Stream, data: Uint8Array | null | undefined) => void;

/**
 * Carries many streams over one link of messages. The link's messages are written to it, and what it gives is to be
 * sent, each chunk as one message. Streams take turns, so that none waits for all that another sends.
 */
export class QuarnMplex extends Transform {
  readonly streams = new Map<number, Stream>();
  /** In bytes. Once more waits for one stream, the link is read no further. */
  mostWaiting = 16 * 1_024 * 1_024;
  /** Called for each stream that the other end opens. */
  readonly onStream: StreamListener | undefined;
  #queue: DRRQueue<SendItem>;
  #isSending = false;
  #waitsForLink = false;
  #hasEnded = false;
  /** Goes on with reading the link, while that waits. */
  #acknowledge: (() => void) | undefined;
  #heldUpSince = 0;
  #starvation: ReturnType<typeof setInterval> | undefined;
  /** Until then silence doesn't show that the link is dead. */
  #mayBeSilentUntil = 0;
  /** Whatever shows that the link is alive. */
  #signsOfLife = 0;
  #interval: ReturnType<typeof setInterval> | undefined;
  #pongTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(onStream?: StreamListener) {
    // Frames must not be joined.
    super({ readableObjectMode: true, readableHighWaterMark: 4 });
    this.onStream = onStream;
    this.#queue = new DRRQueue(this.writableHighWaterMark);
    this.on("error", () => this.#end());
    this.on("finish", () => this.#end());
  }

  // Sending

  pushToQueue(item: SendItem): void {
    if (this.#hasEnded) {
      item.onSent?.(closedError());

      return;
    }

    this.#queue.push({ id: item.id, data: item, size: item.size });

    if (!this.#isSending) {
      this.#isSending = true;
      this.#sendNext();
    }
  }

  #sendNext() {
    const item = this.#hasEnded ? undefined : this.#queue.shift();

    if (!item) {
      this.#isSending = false;

      return;
    }

    const takesMore = this.push(item.data);
    item.onSent?.();

    if (takesMore) {
      // Others get their turn in between.
      setImmediate(() => this.#sendNext());
    } else {
      this.#waitsForLink = true;
    }
  }

  override _read(size: number): void {
    super._read(size);

    if (this.#waitsForLink) {
      this.#waitsForLink = false;
      this.#signsOfLife += 1;
      setImmediate(() => this.#sendNext());
    }
  }

  // Receiving

  // Not as a transformation, which would receive nothing while the link takes nothing: two ends would wait for each other.
  override _write(chunk: Buffer, _encoding: string, callback: TransformCallback): void {
    this.#signsOfLife += 1;

    try {
      this.#receive(readFrame(chunk));
    } catch (error) {
      callback(error as Error);

      return;
    }

    this.#acknowledge = callback;
    this.#heldUpSince = performance.now();
    this.continueReading();

    if (this.isHeldUp) {
      this.#starvation = setInterval(() => this.#tellStarved(), longestWaitForReader);
    }
  }

  #tellStarved() {
    for (const stream of this.streams.values()) {
      if (stream.readableLength === 0) {
        stream.emit("starved");
      }
    }
  }

  /** Whether all streams wait for one that nobody reads. */
  get isHeldUp(): boolean {
    return this.#acknowledge !== undefined;
  }

  /** Reads the link on, unless a stream has too much waiting for it. */
  continueReading(): void {
    const acknowledge = this.#acknowledge;

    if (acknowledge && !this.#isOverfull()) {
      this.#acknowledge = undefined;
      clearInterval(this.#starvation);
      // The network tries a link that took nothing at ever longer intervals, each as long as all before it.
      const now = performance.now();
      this.#mayBeSilentUntil = Math.min(
        Math.max(this.#mayBeSilentUntil, now) + now - this.#heldUpSince,
        now + longestSilence,
      );
      acknowledge();
    }
  }

  #isOverfull() {
    return this.streams
      .values()
      .some(({ readableLength, destroyed }) => !destroyed && readableLength > this.mostWaiting);
  }

  #receive({ id, type, data }: Frame) {
    if (type === "ping") {
      this.emit("ping");
      this.pong();

      return;
    }

    if (type === "pong") {
      this.emit("pong");

      return;
    }

    const stream = this.streams.get(id);

    if (!stream) {
      if (type === "open") {
        this.createStream(id, data);
      }
    } else if (type === "data" && data && !stream.destroyed) {
      stream.push(data);
    } else if (type === "close") {
      this.streams.delete(id);
      stream.end();

      if (!stream.destroyed) {
        stream.push(null);
      }
    }
  }

  createStream(id: number, data?: Uint8Array | null): Stream {
    const stream = new Stream(id, this);
    this.streams.set(id, stream);
    this.onStream?.(stream, data);

    return stream;
  }

  // Whether the link is alive

  enableKeepAlive(interval = 10_000, timeout = 2_000): void {
    this.disableKeepAlive();
    this.on("pong", this.#clearPongTimer);
    this.#interval = setInterval(() => {
      this.#clearPongTimer();
      this.#waitForPong(timeout);
      this.ping();
    }, interval);
  }

  disableKeepAlive(): void {
    clearInterval(this.#interval);
    this.#clearPongTimer();
    this.off("pong", this.#clearPongTimer);
  }

  ping(): void {
    this.#sendAtOnce("ping");
  }

  pong(): void {
    this.#sendAtOnce("pong");
  }

  #sendAtOnce(type: FrameType) {
    if (!this.#hasEnded) {
      this.push(packr.pack({ id: 0, type }));
    }
  }

  readonly #clearPongTimer = () => clearTimeout(this.#pongTimer);

  #waitForPong(timeout: number) {
    const signsBefore = this.#signsOfLife;

    this.#pongTimer = setTimeout(() => {
      // On a busy link the pong comes after all that was sent before it.
      if (
        this.#acknowledge ||
        this.#signsOfLife > signsBefore ||
        performance.now() < this.#mayBeSilentUntil
      ) {
        this.#waitForPong(timeout);

        return;
      }

      this.disableKeepAlive();
      this.emit("timeout");
      this.end();
    }, timeout);
  }

  /** What has not arrived by now never will, so no stream may look complete. */
  #end() {
    if (this.#hasEnded) {
      return;
    }

    this.#hasEnded = true;
    clearInterval(this.#starvation);
    this.disableKeepAlive();
    const queue = this.#queue;
    this.#queue = new DRRQueue();

    for (let item = queue.shift(); item; item = queue.shift()) {
      item.onSent?.(closedError());
    }

    for (const stream of this.streams.values()) {
      stream.destroy(closedError());
    }
  }
}

/** The end of a link that opens the streams. */
export class QuarnMplexClient extends QuarnMplex {
  nextStreamID = 1;

  openStream(data?: Uint8Array): Stream {
    const stream = this.createStream(this.nextStreamID);
    this.nextStreamID += 1;
    stream.openStream(data);

    return stream;
  }
}
