import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { range } from "es-toolkit";
import { SemVer } from "semver";
import {
  afterApplicationIsLoadedInjectionToken,
  onClosingOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { createHttpServerInjectable } from "#core/http-server/main/contracts.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import {
  buildSettingInjectionToken,
  ostrelResourcesDirInjectable,
} from "#core/platform/contracts.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";
import { type PackedPackage, packedPackagesFolder } from "../contracts.ts";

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
  host: string,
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
      body: JSON.stringify(toPackument(found, `http://${host}`)),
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

/** The port that packages are served at. Without one nothing is served. */
export const portOfExtensionPackagesInjectable = make("port-of-extension-packages", (di) =>
  Number(di.inject(buildSettingInjectionToken, "OSTREL_EXTENSION_PACKAGES_PORT")),
);

/** Another Ostrel on this computer may serve the same already. */
export const servingOfExtensionPackages = getTemporalStartableStoppable({
  id: "serving-of-extension-packages",
  getStartAndGetStopper: (di) => async () => {
    const port = di.inject(portOfExtensionPackagesInjectable);
    const folder = join(di.inject(ostrelResourcesDirInjectable), packedPackagesFolder);
    const logWarning = di.inject(logWarningInjectionToken);
    const host = `127.0.0.1:${port}`;

    if (!port) {
      return () => {};
    }

    const server = di.inject(createHttpServerInjectable)({
      closingGracePeriodMs: 0,
      listener: async ({ method, url = "" }, response) => {
        const answer =
          method === "GET"
            ? await getAnswerOfRegistry(folder, host, decode(url)).catch((error) => {
                logWarning("[EXTENSION-PACKAGES]: a package could not be read", error);

                return undefined;
              })
            : undefined;

        response
          .writeHead(answer ? 200 : 404, {
            "content-type": answer?.type ?? "application/json",
            "cache-control": "no-cache",
          })
          .end(answer?.body ?? '{"error":"not found"}');
      },
    });

    try {
      await server.listen(port, "127.0.0.1");
    } catch (error) {
      logWarning(`[EXTENSION-PACKAGES]: nothing is served on ${host}`, error);

      return () => {};
    }

    return () => void server.stop();
  },
  whenToStart: afterApplicationIsLoadedInjectionToken,
  whenToStop: onClosingOfApplicationInjectionToken,
});
