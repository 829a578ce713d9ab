/*
 * Decides which kubectl serves a version of Kubernetes, and downloads it where needed. The choice
 * starts in chooseKubectlInjectable, which reads the preferences at each call. With downloads on,
 * it takes the bundled program if major and minor version match, and else asks
 * ensureKubectlBinaryInjectable, which falls back to the bundled one after its last attempt. With
 * downloads off, the user's own program comes before the bundled one. The answer also says whose
 * program it is, and run-kubectl.ts treats it accordingly.
 */
import { parse } from "semver";
import { directoryForKubectlBinariesInjectionToken } from "#core/application-paths/contracts.ts";
import { joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable, getKeyedSingletonLifecycle, make } from "#core/container/injectable.ts";
import { logInfoInjectionToken, logWarningInjectionToken } from "#core/logging/contracts.ts";
import { bundledKubectlVersionInjectable } from "#core/platform/contracts.ts";
import {
  downloadBinariesPathInjectable,
  downloadKubectlBinariesInjectable,
  kubectlBinariesPathInjectable,
} from "#settings/user-preferences/contracts.ts";
import { checkFileIntegrityInjectionToken } from "#storage/child-processes/contracts.ts";
import { pathExistsInjectable } from "#storage/file-system/contracts.ts";
import {
  getDownloadTargetDirectoryForVersionInjectionToken,
  kubectlBinaryNameInjectionToken,
  pathToBundledKubectlBinaryInjectionToken,
} from "../contracts.ts";
import { kubectlBinaryKind } from "./check-integrity.ts";
import { downloadKubectlInjectable } from "./download.ts";
import { kubectlVersions } from "./releases.ts";

const mostAttempts = 3;

export const getDownloadTargetDirectoryInjectable = getInjectable({
  id: "get-target-directory-for-version",
  injectionToken: getDownloadTargetDirectoryForVersionInjectionToken,
  instantiate: async (di) => {
    const joinPaths = di.inject(joinPathsInjectionToken);
    const ownFolder = di.inject(downloadBinariesPathInjectable);
    const standardFolder = await di.inject(directoryForKubectlBinariesInjectionToken);

    // With "/data" as the user's folder, "1.30" gives "/data/kubectl/1.30". Without one, "1.30"
    // goes directly below the standard folder.
    return (majorAndMinor: string) =>
      joinPaths(
        ownFolder.get() ? joinPaths(ownFolder.get(), "kubectl") : standardFolder,
        majorAndMinor,
      );
  },
});

/**
 * Gives the path of a kubectl of "1.30", once it has been downloaded. If that fails, the one that comes with
 * the application takes its place until the next start.
 */
export const ensureKubectlBinaryInjectable = getInjectable({
  id: "ensure-kubectl-binary",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // The key is major and minor version only, so clusters on 1.30.2 and 1.30.9 share one instance
  // and one download.
  instantiate: async (di, majorAndMinor: string) => {
    const pathExists = di.inject(pathExistsInjectable);
    const isIntact = di.inject(checkFileIntegrityInjectionToken.for(kubectlBinaryKind));
    const download = di.inject(downloadKubectlInjectable);
    const getFolder = await di.inject(getDownloadTargetDirectoryForVersionInjectionToken);
    const target = di.inject(joinPathsInjectionToken)(
      getFolder(majorAndMinor),
      di.inject(kubectlBinaryNameInjectionToken),
    );

    for (let attempt = 1; attempt <= mostAttempts; attempt += 1) {
      try {
        // A file that is there but fails the check is downloaded again, over the old one.
        if (!((await pathExists(target)) && (await isIntact(target)))) {
          // "1.30" becomes "1.30.14" by the map. A minor version the map doesn't know, such as
          // "1.99", is asked for as "1.99.0".
          await download(kubectlVersions.get(majorAndMinor) ?? `${majorAndMinor}.0`, target);
        }

        di.inject(logInfoInjectionToken)(
          "Cluster-compatible kubectl confirmed, using the downloaded version",
        );

        return target;
      } catch (error) {
        // An error while looking at the present file lands here too and uses up an attempt.
        // Nothing is rethrown, so the loop goes on at once.
        di.inject(logWarningInjectionToken)(
          `Failed to download kubectl ${majorAndMinor}, attempt ${attempt} of ${mostAttempts}`,
          error,
        );
      }
    }

    di.inject(logInfoInjectionToken)(
      "Failed to download cluster-compatible kubectl, using the bundled version",
    );

    return di.inject(pathToBundledKubectlBinaryInjectionToken);
  },
});

/** Whose kubectl it is decides whether it has to be what was published. */
export type ChosenKubectl = { readonly path: string; readonly isUsersOwn: boolean };

/** Chooses the kubectl for a version of Kubernetes, by what the user prefers. */
export const chooseKubectlInjectable = make("choose-kubectl", (di) => {
  const isDownloading = di.inject(downloadKubectlBinariesInjectable);
  const ownPath = di.inject(kubectlBinariesPathInjectable);
  const pathExists = di.inject(pathExistsInjectable);
  const logInfo = di.inject(logInfoInjectionToken);
  const bundledPath = di.inject(pathToBundledKubectlBinaryInjectionToken);
  const bundled = parse(di.inject(bundledKubectlVersionInjectable));

  const findForVersion = (version: string) => {
    const asked = parse(version);

    if (!asked) {
      logInfo("Unknown version, using the bundled kubectl");

      return bundledPath;
    }

    // The patch version plays no part: a bundled 1.30.2 serves "v1.30.9". If the bundled version
    // can't be parsed, its major is undefined and equals no number, so the download is taken.
    return asked.major === bundled?.major && asked.minor === bundled.minor
      ? bundledPath
      : di.inject(ensureKubectlBinaryInjectable, `${asked.major}.${asked.minor}`);
  };

  return async (version: string): Promise<ChosenKubectl> => {
    if (isDownloading.get()) {
      // This is false even for a download into a folder the user has set, since the program still
      // has to match its checksum.
      return { path: await findForVersion(version), isUsersOwn: false };
    }

    // An empty path, or one where nothing exists, leads to the bundled program instead of an
    // error.
    return ownPath.get() && (await pathExists(ownPath.get()))
      ? { path: ownPath.get(), isUsersOwn: true }
      : { path: bundledPath, isUsersOwn: false };
  };
});
