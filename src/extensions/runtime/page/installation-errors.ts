/*
 * Turns each known reason for not installing an extension into an error Result with a fixed id, a
 * message and a payload. The functions build values and don't throw, so a caller can return what
 * they give as its own result.
 */
import { type ErrorResult, result } from "#core/utilities/results/result.ts";
import { extensionHeldBackAsMisbehavingId, type InstallationError } from "../contracts.ts";

/**
 * The payload says causesCorruption: false unless an entry passes true, as those for a wrong path
 * and an unreadable manifest do.
 */
const getError = (
  id: string,
  message: string,
  causesCorruption = false,
): ErrorResult<InstallationError> => result.error({ id, message, payload: { causesCorruption } });

/** The reasons why an extension is not installed, in the words that the user reads. */
export const installationErrors = {
  preventedBySafeMode: (path: string) =>
    getError(
      "extension-installation-prevented-by-safe-mode",
      `Tried to install "${path}", but Ostrel is running in safe mode.`,
    ),
  // The id is a shared constant, so other code can recognise this case without repeating the
  // string.
  heldBack: (path: string) =>
    getError(
      extensionHeldBackAsMisbehavingId,
      `Held back "${path}", as it took the window down the last time it was loaded.`,
    ),
  invalidPath: (path: string) =>
    getError(
      "extension-installation-failure-for-invalid-package-json-path",
      `Tried to install "${path}", but it wasn't package.json`,
      true,
    ),
  // Serves for a file that can't be read and for one that was read but has no name. The reason
  // tells the two apart.
  unreadableManifest: (path: string, reason: string) =>
    getError(
      "extension-installation-failure-in-reading-package-json",
      `Tried to read package.json "${path}", but reading failed because of "${reason}"`,
      true,
    ),
  noEntrypoint: (path: string) =>
    getError(
      "extension-installation-failure-for-missing-entrypoint",
      `"${path}" declares no entrypoint: "main" has to name the file that exports the extension's feature`,
    ),
  unreadableEntrypoint: (entrypoint: string, reason: string) =>
    getError(
      "extension-installation-failure-in-reading-entrypoint",
      `the entrypoint "${entrypoint}" could not be read: ${reason}`,
    ),
  // The reason becomes the whole message, so it has to make sense to the user by itself.
  failingCode: (reason: string) =>
    getError("extension-installation-failure-in-running-entrypoint", reason),
  // The constant is declared further down. That works because it is read when this function is
  // called, after the module has been evaluated.
  unfitRange: (reason: string) => getError(extensionHasUnfitRangeId, reason),
  nothingExported: (entrypoint: string) =>
    getError(
      "extension-installation-failure-for-missing-exports",
      `the entrypoint "${entrypoint}" exports nothing`,
    ),
  noFeatureExported: (entrypoint: string) =>
    getError(
      "extension-installation-failure-for-missing-feature",
      `the entrypoint "${entrypoint}" exports no feature, as "getFeature" of "@k8sostrel/feature-core" makes them`,
    ),
  failingRegistration: (reason: string) =>
    getError("extension-installation-failure-in-registering-features", reason),
};

/** The id of the error of an extension that needs what this application doesn't have. */
export const extensionHasUnfitRangeId = "extension-installation-failure-for-unfit-dependency";
