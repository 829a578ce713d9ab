import { execFile } from "node:child_process";
import { createHash } from "node:crypto";
import { mkdir, open, rename, rm } from "node:fs/promises";
import { join } from "node:path";
import { promisify } from "node:util";
import { readVersionIn } from "#desktop/main/system/versions.ts";
import type { Release } from "../contracts.ts";

/** Writes an archive as it arrives, and throws unless it is the very one that the release names. */
const keepArchive = async (
  path: string,
  { size, sha512 }: Release,
  content: AsyncIterable<Uint8Array>,
  onPercentage: (percentage: number) => void,
) => {
  await using file = await open(path, "w");
  const hash = createHash("sha512");
  let received = 0;

  for await (const piece of content) {
    received += piece.length;

    if (received > size) {
      break;
    }

    hash.update(piece);
    await file.writeFile(piece);
    onPercentage((received / size) * 100);
  }

  if (received !== size || hash.digest("hex") !== sha512) {
    throw new Error("What arrived is not what the makers of Ostrel have published.");
  }
};

/** Runs a program that may have thousands of lines to say of its failure: on a full disk, tar has one for each file. */
const run = async (program: string, parameters: readonly string[]) => {
  try {
    await promisify(execFile)(program, parameters, { env: { ...process.env, LC_ALL: "C" } });
  } catch (error) {
    const { message, stderr = "" } = error as Error & { readonly stderr?: string };
    const [reason] = (stderr || message).split("\n");

    throw Object.assign(new Error(reason), {
      code: stderr.includes("No space left on device") ? "ENOSPC" : undefined,
    });
  }
};

/** Puts a release beside the version that runs. It gets the name "next" only once it is whole and has been tried. */
export const unpackRelease = async (
  installation: string,
  release: Release,
  content: AsyncIterable<Uint8Array>,
  onPercentage: (percentage: number) => void,
): Promise<void> => {
  const unfinished = join(installation, "unfinished");
  const next = join(installation, "next");
  await rm(unfinished, { recursive: true, force: true });

  try {
    await mkdir(unfinished);
    const archive = join(unfinished, "archive.tar.xz");
    await keepArchive(archive, release, content, onPercentage);
    await run("tar", ["-xJf", archive, "-C", unfinished, "--strip-components=1"]);

    const application = join(unfinished, "application");
    await run(join(application, "node"), [
      "--check",
      join(application, "static/build/start-main.cjs"),
    ]);

    if ((await readVersionIn(application)) !== release.version) {
      throw new Error(`The archive of ${release.version} holds another version.`);
    }

    await rm(next, { recursive: true, force: true });
    await rename(application, next);
  } finally {
    await rm(unfinished, { recursive: true, force: true });
  }
};
