/*
 * Brings one version of an extension to the disk and checks that it can be loaded. The steps go
 * from unpacking through the manifest and its entrypoint to the dependencies, each building on the
 * one before. A step that fails removes the version and returns an error with an id and a message.
 * On success the caller gets the paths and those parts of the manifest that it needs for its own
 * record.
 */
import {
  getDirnameOfPathInjectionToken,
  isLogicalChildPathInjectionToken,
  joinPathsInjectionToken,
} from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { pathExistsInjectable, readJsonFileInjectable } from "#storage/file-system/contracts.ts";
import { isUngovernedManifest, keywordsOfManifest } from "../installed-extension.ts";
import {
  getPathOfVersionInjectable,
  installDependenciesOfVersionInjectable,
  type NamedVersion,
  removeVersionInjectable,
  unpackVersionInjectable,
} from "../versions-on-disk.ts";
import { setInstallationPhaseInjectable } from "./installed-state.ts";

/**
 * Describes a version that has passed all checks. Nothing here is registered as installed yet;
 * that is up to the caller.
 */
export type Downloaded = {
  readonly directory: string;
  readonly packageJsonPath: string;
  readonly description: string | undefined;
  readonly keywords: readonly string[];
  readonly ungoverned: boolean;
};

/**
 * The id tells the failed step apart for code, the message is meant for people.
 */
type DownloadError = {
  readonly id: "download-failed" | "dependencies-failed" | "unreadable-manifest" | "no-entrypoint";
  readonly message: string;
};

/** Puts a version on the disk, whole and checked or not at all. */
export const downloadPublicExtensionVersionInjectable = make(
  "download-public-extension-version",
  (di) =>
    async ({
      integrity,
      ...named
    }: NamedVersion & { readonly integrity: string }): Promise<
      Result<Downloaded, DownloadError>
    > => {
      const { name, version } = named;
      const setPhase = di.inject(setInstallationPhaseInjectable);

      // Each failing step has to return through here, since this is what takes the half-finished
      // version off the disk. The error is handed out only after the removal.
      const fail = async (id: DownloadError["id"], message: string) => {
        await di.inject(removeVersionInjectable)(named);

        return result.error({ id, message });
      };

      // The phase is set here and again before the dependencies, but not cleared at the end,
      // neither on success nor on failure.
      setPhase(name, "downloading", version);
      // The integrity goes along, so the unpacking can compare what was downloaded with what was
      // announced.
      const unpacked = await di.inject(unpackVersionInjectable)(named, integrity);

      if (!unpacked.isOk) {
        return fail("download-failed", `Failed to download ${name}@${version}: ${unpacked.error}`);
      }

      const packageJsonPath = await di.inject(getPathOfVersionInjectable)(named);
      const directory = di.inject(getDirnameOfPathInjectionToken)(packageJsonPath);
      const read = await di.inject(readJsonFileInjectable)(packageJsonPath);

      // Valid JSON is not enough: a package.json that holds a bare string or number is turned down
      // as well.
      if (!read.isOk || !isObject(read.value)) {
        return fail(
          "unreadable-manifest",
          `${name}@${version} was published without a readable package.json`,
        );
      }

      const manifest = read.value as Readonly<Record<string, unknown>>;
      // A main that is missing or no string becomes empty and fails below. There is no fallback to
      // index.js as in Node.
      const main = typeof manifest.main === "string" ? manifest.main : "";
      const entrypoint = di.inject(joinPathsInjectionToken)(directory, main);
      // The order matters. An empty main would join to the directory itself, and a main such as
      // ../other/index.js leads out of it, so both are ruled out before the disk is asked.
      const hasEntrypoint =
        main !== "" &&
        di.inject(isLogicalChildPathInjectionToken)(directory, entrypoint) &&
        (await di.inject(pathExistsInjectable)(entrypoint));

      // The message names the path in brackets only if the manifest gave one.
      if (!hasEntrypoint) {
        return fail(
          "no-entrypoint",
          `${name}@${version} was published without its built entrypoint${main && ` (${main})`}. Its author needs to publish with "files": ["dist"].`,
        );
      }

      // Comes last, so no dependencies are installed for a version that its manifest already rules
      // out.
      setPhase(name, "installing-dependencies", version);
      const installed = await di.inject(installDependenciesOfVersionInjectable)(named);

      if (!installed.isOk) {
        return fail(
          "dependencies-failed",
          `Failed to install the dependencies of ${name}@${version}: ${installed.error}`,
        );
      }

      // The description is optional, so a value of the wrong type is left out instead of failing
      // the download.
      return result.ok({
        directory,
        packageJsonPath,
        description: typeof manifest.description === "string" ? manifest.description : undefined,
        keywords: keywordsOfManifest(manifest),
        ungoverned: isUngovernedManifest(manifest),
      });
    },
);
