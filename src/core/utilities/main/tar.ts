import { createReadStream } from "node:fs";
import { open } from "node:fs/promises";
import { normalize } from "node:path";
import { pipeline } from "node:stream";
import { buffer } from "node:stream/consumers";
import { createGunzip } from "node:zlib";
import { extract } from "tar-stream";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";

type TarFile = { readonly tarPath: string; readonly filePath: string };

type ReadFileFromTar = {
  (file: TarFile & { readonly parseJson: true }): Promise<unknown>;
  (file: TarFile & { readonly parseJson?: false }): Promise<Buffer>;
};

/** Reads one file in a tar file, compressed or not: its bytes, or the value in its JSON. */
export const readFileFromTar = (async ({
  tarPath,
  filePath,
  parseJson = false,
}: TarFile & { readonly parseJson?: boolean }) => {
  for await (const entry of entriesOf(tarPath)) {
    if (normalize(entry.header.name) !== filePath) {
      entry.resume();
      continue;
    }

    const bytes = await buffer(entry).catch((error) => {
      throw new Error(`reading file has failed ${entry.header.name}: ${formatUnknownError(error)}`);
    });

    return parseJson ? JSON.parse(bytes.toString()) : bytes;
  }

  throw new Error("Not found");
}) as ReadFileFromTar;

export const listTarEntries = async (tarPath: string): Promise<readonly string[]> => {
  const paths: string[] = [];

  for await (const entry of entriesOf(tarPath)) {
    paths.push(normalize(entry.header.name));
    entry.resume();
  }

  return paths;
};

/** Each entry has to be read or resumed before the next one comes. */
export async function* entriesOf(tarPath: string) {
  const decompression = (await isCompressed(tarPath)) ? [createGunzip()] : [];
  const entries = extract();

  // An error of any of the streams is thrown where the entries are read.
  pipeline([createReadStream(tarPath), ...decompression, entries], () => {});

  yield* entries;
}

const isCompressed = async (path: string) => {
  const file = await open(path);

  try {
    const { buffer: start } = await file.read(Buffer.alloc(2), 0, 2, 0);

    return start.equals(Buffer.from([0x1f, 0x8b]));
  } finally {
    await file.close();
  }
};
