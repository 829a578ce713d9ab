import { createWriteStream } from "node:fs";
import { pipeline } from "node:stream/promises";
import { setImmediate } from "node:timers/promises";
import { Zip, ZipDeflate } from "fflate";

export type TextFile = { readonly name: string; readonly text: string };

/** Writes a zip file. Only one of the texts is held at a time. */
export const zipTexts = (path: string, files: AsyncIterable<TextFile>): Promise<void> =>
  pipeline(zip(files), createWriteStream(path));

// Small enough for the process to answer its windows in between.
const bytesAtOnce = 64 * 1024;

async function* zip(files: AsyncIterable<TextFile>) {
  const written: Uint8Array[] = [];
  const archive = new Zip((error, chunk) => {
    if (error) {
      throw error;
    }

    written.push(chunk);
  });

  for await (const { name, text } of files) {
    const bytes = Buffer.from(text);
    const file = new ZipDeflate(name, { level: 9 });
    archive.add(file);

    for (let start = 0; start < bytes.length; start += bytesAtOnce) {
      file.push(bytes.subarray(start, start + bytesAtOnce));
      yield* written.splice(0);
      await setImmediate();
    }

    file.push(new Uint8Array(), true);
  }

  archive.end();
  yield* written;
}
