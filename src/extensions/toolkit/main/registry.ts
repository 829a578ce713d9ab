import { readFile } from "node:fs/promises";
import type { RequestListener } from "node:http";
import { join } from "node:path";
import { range } from "es-toolkit";
import { SemVer } from "semver";
import type { PackedPackage } from "../contracts.ts";

type Answer = { readonly type: string; readonly body: string | Uint8Array };

/**
 * A version, and those before it that lock files may still name. Whoever builds with one of these gets the current
 * package, which has all that they had.
 */
const getVersions = (version: string): readonly string[] => {
  const { major, minor, patch } = new SemVer(version);
  const former = range(minor).flatMap((each) => range(10).map((fix) => `${major}.${each}.${fix}`));

  return [...former, ...range(patch).map((fix) => `${major}.${minor}.${fix}`), version];
};

/**
 * What npm reads of a package. It has no digest of the archive: the next Ostrel may have other contents under the
 * same version, which npm would refuse after it has written a digest into a lock file.
 */
const toPackument = ({ manifest, file, digest }: PackedPackage, address: string) => ({
  name: manifest.name,
  "dist-tags": { latest: manifest.version },
  versions: Object.fromEntries(
    getVersions(manifest.version).map((version) => [
      version,
      {
        ...manifest,
        version,
        ostrelDigest: digest,
        dist: { tarball: `${address}/-/${digest}/${file}` },
      },
    ]),
  ),
});

/** Gives the answer to a request of npm, or nothing for what there is not. */
const getAnswerOfRegistry = async (
  folder: string,
  address: string,
  path: string,
): Promise<Answer | undefined> => {
  const packages: readonly PackedPackage[] = JSON.parse(
    await readFile(join(folder, "index.json"), "utf8"),
  );
  const file = path.match(/^\/-\/[^/]+\/([^/]+)$/)?.[1];

  if (file !== undefined) {
    return packages.some((known) => known.file === file)
      ? { type: "application/octet-stream", body: await readFile(join(folder, file)) }
      : undefined;
  }

  const found = packages.find(({ manifest }) => path === `/${manifest.name}`);

  return (
    found && {
      type: "application/json",
      body: JSON.stringify(toPackument(found, address)),
    }
  );
};

const decode = (path: string) => {
  try {
    return decodeURIComponent(path);
  } catch {
    return "";
  }
};

/** Answers a request of npm for the packages in a folder, which it reaches at an address. */
export const createRegistryListener =
  (folder: string, address: string, onError: (error: unknown) => void): RequestListener =>
  async ({ method, url = "" }, response) => {
    const answer =
      method === "GET"
        ? await getAnswerOfRegistry(folder, address, decode(url)).catch(onError)
        : undefined;

    response
      .writeHead(answer ? 200 : 404, {
        "content-type": answer?.type ?? "application/json",
        "cache-control": "no-cache",
      })
      .end(answer?.body ?? '{"error":"not found"}');
  };
