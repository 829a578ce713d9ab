/*
 * Fetches the catalog, downloads the files of an experiment and checks them against digest and
 * signature. The cached catalog links the steps: listing the ids refreshes it, while looking up,
 * verifying and finding paths only read it, so a listing has to come first. Verification makes
 * sure that the code, the `package.json` and a signature for each are on the disk, then reads them
 * back and checks both pairs. When any of that fails, the folder of the release is removed. The
 * path of the `package.json` is given on its existence alone, so callers verify before they ask
 * for it.
 */
import { z } from "zod";
import { directoryForUserDataInjectionToken } from "#core/application-paths/contracts.ts";
import { joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import { fetchInjectionToken } from "#core/fetch/contracts.ts";
import {
  applicationVersionInjectionToken,
  buildSettingInjectionToken,
} from "#core/platform/contracts.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import {
  pathExistsInjectable,
  readFileAtomicallyInjectionToken,
  removePathInjectable,
  writeFileAtomicallyInjectionToken,
} from "#storage/file-system/contracts.ts";
import {
  getSignedText,
  type LabExperiment,
  LabExperimentSecurityError,
  type LabFileLabel,
  labExperimentInjectionToken,
  labExperimentIsSecureInjectionToken,
  labExperimentPackageJsonPathInjectionToken,
  labExperimentsInjectionToken,
} from "../contracts.ts";

/** Of what becomes a part of paths and addresses. */
const fileName = z.string().regex(/^\w[\w.+-]*$/);

/**
 * The ids are checked as strictly as the file names, since they name folders. "rockets" and
 * "code-1.2.js" pass; "../x" fails, because the first character must be a word character and a
 * slash isn't allowed. One bad entry makes the whole catalog fail to parse.
 */
const manifestSchema = z.record(
  fileName,
  z.object({
    name: z.string(),
    version: z.string(),
    releaseTag: fileName,
    artifact: z.object({
      source: fileName,
      packageJson: fileName,
      sourceSig: fileName,
      packageJsonSig: fileName,
      sourceSha256: z.string(),
      packageJsonSha256: z.string(),
    }),
  }),
);

type Manifest = z.infer<typeof manifestSchema>;
type Entry = Manifest[string];

/** The catalog for this version of the application, as it was fetched last. */
export const labManifestInjectable = make("lab-manifest", (di) => {
  const address = di.inject(buildSettingInjectionToken, "OSTREL_LAB_ADDRESS");
  const version = di.inject(applicationVersionInjectionToken);
  // Empty until the first refresh succeeds, so before that each lookup finds nothing.
  let cached: Manifest = {};

  return {
    refresh: async (): Promise<Manifest> => {
      const response = unwrapResult(
        await di.inject(fetchInjectionToken)(`${address}/catalogs/${version}.json`),
      );
      // Assigned only after parsing has succeeded. A refresh that fails leaves the former catalog
      // in use.
      cached = manifestSchema.parse(unwrapResult(await response.json()));

      return cached;
    },
    // Looks at own keys only. An id such as "constructor" would otherwise find what objects
    // inherit.
    find: (id: string): Entry | undefined => (Object.hasOwn(cached, id) ? cached[id] : undefined),
  };
});

/**
 * Each call fetches the catalog anew, and the lookups that follow use the result.
 */
export const labExperimentsInjectable = provide(
  labExperimentsInjectionToken,
  (di) => async () => Object.keys(await di.inject(labManifestInjectable).refresh()),
);

export const labExperimentInjectable = provide(
  labExperimentInjectionToken,
  (di) =>
    async (id): Promise<LabExperiment> => {
      // Answers from the cache without a fetch, so an id counts as unknown until the catalog has
      // been listed.
      const entry = di.inject(labManifestInjectable).find(id);

      if (!entry) {
        throw new Error(`The catalog has no experiment "${id}".`);
      }

      return { id, name: entry.name, version: entry.version };
    },
);

/** Holds a folder for each experiment, in which there is one for each of its releases. */
export const labFolderInjectable = make("lab-folder", async (di) =>
  di.inject(joinPathsInjectionToken)(
    await di.inject(directoryForUserDataInjectionToken),
    "lab-experiments",
  ),
);

/**
 * For "rockets" in release "r2" the path ends in "lab-experiments/rockets/r2". A new release gets
 * a folder of its own, so files left by the former one aren't taken for it.
 */
export const getFolderOfReleaseInjectable = make(
  "get-folder-of-lab-release",
  (di) =>
    async (id: string, { releaseTag }: Entry): Promise<string> =>
      di.inject(joinPathsInjectionToken)(await di.inject(labFolderInjectable), id, releaseTag),
);

/** Gives the path of a file, or nothing when it is neither there nor to be had. */
export const ensureLabFileInjectable = make("ensure-lab-file", (di) => {
  const address = di.inject(buildSettingInjectionToken, "OSTREL_LAB_ADDRESS");
  const joinPaths = di.inject(joinPathsInjectionToken);

  return async (
    folder: string,
    releaseTag: string,
    artifact: string,
    localName: string,
  ): Promise<string | undefined> => {
    // The local name is fixed by the caller, whatever the catalog calls the artifact.
    const path = joinPaths(folder, localName);

    // A file that is there isn't downloaded again, nor is its content looked at here. Verification
    // checks it each time, whether it is new or old.
    if (await di.inject(pathExistsInjectable)(path)) {
      return path;
    }

    const response = await di.inject(fetchInjectionToken)(
      `${address}/releases/${releaseTag}/${artifact}`,
    );
    // A failed response is itself a result that isn't ok, so passing it on lets the one check
    // below cover a failed fetch and a failed read.
    const content = response.isOk ? await response.value.text() : response;

    if (!content.isOk) {
      return undefined;
    }

    const written = await di.inject(writeFileAtomicallyInjectionToken)(path, content.value);

    // A path is returned only for a file that was really written, so callers can take a missing
    // path as a failure.
    return written.isOk ? path : undefined;
  };
});

/**
 * `atob` gives a string with one character for each byte, whose codes are the bytes.
 */
const toBytes = (base64: string) =>
  Uint8Array.from(atob(base64), (character) => character.charCodeAt(0));

/** Throws unless a file has the digest that the catalog names, and the makers have signed that. */
export const checkLabFileInjectable = make("check-lab-file", (di) => {
  const publicKey = di.inject(buildSettingInjectionToken, "OSTREL_LAB_PUBLIC_KEY");

  return async (
    release: { readonly id: string; readonly releaseTag: string },
    label: LabFileLabel,
    content: string,
    sha256: string,
    signature: string,
  ): Promise<void> => {
    const encoder = new TextEncoder();
    // Computed from the text encoded as UTF-8, and not from the bytes on the disk.
    const digest = await crypto.subtle.digest("SHA-256", encoder.encode(content));

    // `toHex` gives lowercase, so the digest of the catalog is lowered first and may be written in
    // either case.
    if (new Uint8Array(digest).toHex() !== sha256.toLowerCase()) {
      throw new LabExperimentSecurityError(
        `The ${label} of "${release.id}" is not what the catalog names.`,
      );
    }

    const key = await crypto.subtle.importKey("spki", toBytes(publicKey), "Ed25519", false, [
      "verify",
    ]);
    // The signature covers the id, the release tag, the label and the digest, one on each line:
    // "rockets", "r2", "source" and the hex digits. The digest was compared with the content
    // above, so signing it vouches for the content. The signature of one file doesn't fit the
    // other, as the labels differ.
    const signedText = encoder.encode(getSignedText(release, label, sha256.toLowerCase()));
    // A rejection of the verification counts as "not signed" and ends in the same error.
    const isSigned = await crypto.subtle
      .verify("Ed25519", key, toBytes(signature), signedText)
      .catch(() => false);

    if (!isSigned) {
      throw new LabExperimentSecurityError(
        `The ${label} of "${release.id}" is not signed by the makers of Ostrel.`,
      );
    }
  };
});

export const labExperimentIsSecureInjectable = provide(
  labExperimentIsSecureInjectionToken,
  (di) => {
    const manifest = di.inject(labManifestInjectable);
    const ensureFile = di.inject(ensureLabFileInjectable);
    const readFile = di.inject(readFileAtomicallyInjectionToken);
    const checkFile = di.inject(checkLabFileInjectable);

    // Resolves only when both files have passed, and throws at the first check that fails.
    const verify = async (id: string, entry: Entry, folder: string) => {
      const { releaseTag, artifact } = entry;
      // Downloads what is missing side by side. The names on the disk are the same for each
      // release, whatever the artifacts are called, which is why "package.json" can be found later
      // without the catalog's name for it.
      const [source, packageJson, sourceSignature, packageJsonSignature] = await Promise.all([
        ensureFile(folder, releaseTag, artifact.source, "index.js"),
        ensureFile(folder, releaseTag, artifact.packageJson, "package.json"),
        ensureFile(folder, releaseTag, artifact.sourceSig, "index.js.sig"),
        ensureFile(folder, releaseTag, artifact.packageJsonSig, "package.json.sig"),
      ]);
      // Throws in every case, so its type is `never` and the code after `return fail(…)` can rely
      // on the paths being there.
      const fail = (what: string) => {
        throw new LabExperimentSecurityError(
          `Tried to verify experiment security but failed to ${what} for: ${id}`,
        );
      };

      if (!source || !packageJson) {
        return fail("ensure source files on disk");
      }

      if (!sourceSignature || !packageJsonSignature) {
        return fail("ensure signature files on disk");
      }

      const contents = await Promise.all(
        [source, packageJson, sourceSignature, packageJsonSignature].map((path) => readFile(path)),
      );
      // The order of the names must match the order of the paths above. The defaults only satisfy
      // the type checker: a file that can't be read makes `fail` throw.
      const [code = "", manifestText = "", codeSignature = "", manifestSignature = ""] =
        contents.map((content) =>
          content.isOk ? content.value : fail("read necessary files from disk"),
        );
      const release = { id, releaseTag };
      // Signature files may end in a line break, so they are trimmed. The contents must not be, as
      // the digest covers every character.
      await checkFile(release, "source", code, artifact.sourceSha256, codeSignature.trim());
      await checkFile(
        release,
        "package-json",
        manifestText,
        artifact.packageJsonSha256,
        manifestSignature.trim(),
      );
    };

    return async (id) => {
      // Throws before any folder is known, so an id that the catalog lacks leaves the disk
      // untouched.
      const entry = manifest.find(id);

      if (!entry) {
        throw new LabExperimentSecurityError(
          `Tried to verify experiment security but experiment was not found in manifest cache: ${id}`,
        );
      }

      const folder = await di.inject(getFolderOfReleaseInjectable)(id, entry);

      try {
        await verify(id, entry, folder);
      } catch (error) {
        // So that the next attempt begins anew.
        await di.inject(removePathInjectable)(folder);
        // Passed on unchanged, because the installer chooses the status by the class of the error.
        throw error;
      }
    };
  },
);

export const labExperimentPackageJsonPathInjectable = provide(
  labExperimentPackageJsonPathInjectionToken,
  (di) => async (id) => {
    // Depends on the cached catalog, which names the release. Without an entry there is no path,
    // even if files of the experiment lie on the disk.
    const entry = di.inject(labManifestInjectable).find(id);
    const path =
      entry &&
      di.inject(joinPathsInjectionToken)(
        await di.inject(getFolderOfReleaseInjectable)(id, entry),
        "package.json",
      );

    // Covers both a missing entry and a missing file, with the same error.
    if (!path || !(await di.inject(pathExistsInjectable)(path))) {
      throw new Error(`The files of experiment "${id}" are not there.`);
    }

    return path;
  },
);
