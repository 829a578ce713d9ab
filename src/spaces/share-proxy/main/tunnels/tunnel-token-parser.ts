import { Transform, type TransformCallback, type TransformOptions } from "node:stream";

const endOfHeaders = "\r\n\r\n";
const mostHeaderBytes = 80 * 1_024;
const upgrade = /^upgrade:/im;
const bearerToken = /^authorization:\s*bearer\s+(.+)$/im;

/** Finds the token of a connection in the headers of its first request, and passes everything on as it is. */
export class _TunnelTokenParser extends Transform {
  readonly #onToken: (token: string) => void;
  #chunks: Buffer[] | undefined = [];
  #length = 0;
  /** Whether the connection becomes another one than HTTP, such as a shell. */
  isUpgrade = false;

  constructor(onToken: (token: string) => void, options?: TransformOptions) {
    super(options);
    this.#onToken = onToken;
  }

  override _transform(chunk: Buffer, _encoding: string, callback: TransformCallback): void {
    if (!this.#chunks) {
      callback(null, chunk);

      return;
    }

    this.#chunks.push(chunk);
    this.#length += chunk.length;

    if (this.#length > mostHeaderBytes) {
      callback(new Error("Too many header bytes seen; overflow detected"));

      return;
    }

    const collected = Buffer.concat(this.#chunks);
    const end = collected.indexOf(endOfHeaders);

    if (end < 0) {
      callback();

      return;
    }

    this.#chunks = undefined;
    // What follows is the body, which anybody may have written.
    const headers = collected.toString("utf8", 0, end);
    const [, token] = bearerToken.exec(headers) ?? [];
    this.isUpgrade = upgrade.test(headers);

    if (token) {
      this.#onToken(token.trim());
    }

    callback(null, collected);
  }
}
