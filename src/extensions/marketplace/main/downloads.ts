import { pipeline } from "node:stream/promises";
import { createGunzip } from "node:zlib";
import type { Options } from "pacote";
import { rejectPromiseBy } from "#core/utilities/events/abort.ts";
import { toNodeStream } from "#extensions/registry/main/contracts.ts";

/** In bytes, unpacked and with all that an extension needs. */
const largestInstallation = 300_000_000;

/** In milliseconds. */
const longestSilence = 30_000;

export type Downloads = {
  /** For whatever else is asked of the registry. */
  readonly signal: AbortSignal;
  /** Tells that something has come. */
  readonly hear: () => void;
  /** Brings an archive into the cache of the options, for the libraries to unpack it from there. */
  readonly fetch: (spec: string, options: Options) => Promise<void>;
};

/**
 * Ends the work when archives hold more than may be installed, `sizeBefore` included, or when the registry falls
 * silent. The libraries themselves would wait without an end, and fill the disk.
 */
export const withDownloads = async <Value>(
  sizeBefore: number,
  work: (downloads: Downloads) => Promise<Value>,
): Promise<Value> => {
  const ending = new AbortController();
  const { signal } = ending;
  const silence = setTimeout(
    () => ending.abort(new Error("nothing has come from the registry for 30 seconds")),
    longestSilence,
  );
  const hear = () => void silence.refresh();
  let size = sizeBefore;

  const count = (archive: NodeJS.ReadableStream) =>
    pipeline(
      toNodeStream(archive).on("data", hear),
      createGunzip({ chunkSize: 1_000_000 }),
      async (unpacked: AsyncIterable<Uint8Array>) => {
        for await (const { length } of unpacked) {
          size += length;

          if (size > largestInstallation) {
            throw new Error("it takes more than 300 MB on the disk, with all that it needs");
          }
        }
      },
    );

  const fetch = async (spec: string, options: Options) => {
    const { default: pacote } = await import("pacote");
    await pacote.tarball.stream(spec, count, { ...options, signal } as Options);
  };

  try {
    return await Promise.race([work({ signal, hear, fetch }), rejectPromiseBy(signal)]);
  } finally {
    clearTimeout(silence);
    // Nothing of it goes on, whatever has failed.
    ending.abort(new Error("the installation has ended"));
  }
};
