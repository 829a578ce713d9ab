/*
 * Turns the stored local extensions into a live list for the rest of the program. Each stored
 * entry is joined with its package.json, read from disk, and with what the runtime last reported
 * about it. The path of the package.json is the key that ties the three together. A manifest that
 * can't be used doesn't drop its entry but marks it and gives the reason. The list is empty until
 * the first result is there and keeps the latest one while a new one is worked out.
 */
import {
  getBasenameOfPathInjectionToken,
  getDirnameOfPathInjectionToken,
  homeDirectoryInjectionToken,
  joinPathsInjectionToken,
} from "#core/basics/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import { isErrorObject } from "#core/utilities/errors/errors.ts";
import { asyncComputed } from "#core/utilities/reactive/async-computed.ts";
import { toFilledText } from "#core/utilities/values/filled-text.ts";
import { ungovernedExtensionManifestFlag } from "#extensions/governance/contracts.ts";
import type { InstalledExtensionStatus } from "#extensions/installed/contracts.ts";
import { toPerson, toRepositoryAddress } from "#extensions/registry/contracts.ts";
import {
  type ExtensionRuntimeStatus,
  extensionRuntimeStatusInjectionToken,
  generationOfExtensionInjectionToken,
} from "#extensions/runtime/contracts.ts";
import type { StoredExtension } from "#extensions/runtime/stored-extensions/contracts.ts";
import { readJsonFileInjectable } from "#storage/file-system/contracts.ts";
import {
  installedExtensionsInjectionToken,
  type LocalExtension,
  localExtensionListingInjectionToken,
  localExtensionsDirectoryInjectionToken,
  toggleInstalledExtensionDisabledInjectionToken,
  uninstallInstalledExtensionInjectionToken,
} from "../contracts.ts";

export const localExtensionsDirectoryInjectable = provide(
  localExtensionsDirectoryInjectionToken,
  (di) =>
    di.inject(joinPathsInjectionToken)(
      di.inject(homeDirectoryInjectionToken),
      ".k8sostrel",
      "extensions",
    ),
);

const getStatus = (
  extension: StoredExtension,
  isCorrupted: boolean,
  running: ExtensionRuntimeStatus | undefined,
): InstalledExtensionStatus => {
  // The order of the checks decides what the user sees. An extension that is both withheld and
  // disabled counts as "withheld", and a disabled one with an unreadable manifest counts as
  // "disabled", not as "corrupted".
  if (extension.withheldBecause !== undefined || extension.turnedOffBecause !== undefined) {
    return "withheld";
  }

  if (extension.disabled) {
    return "disabled";
  }

  return isCorrupted ? "corrupted" : (running?.status ?? "not-loaded");
};

/** Reads the manifest of an extension. One that can't be read is listed all the same. */
export const toLocalExtensionInjectable = make("to-local-extension", (di) => {
  const getDirname = di.inject(getDirnameOfPathInjectionToken);
  const getBasename = di.inject(getBasenameOfPathInjectionToken);

  return async (
    extension: StoredExtension,
    running: ExtensionRuntimeStatus | undefined,
  ): Promise<LocalExtension> => {
    const { packageJsonPath } = extension;
    const read = await di.inject(readJsonFileInjectable)(packageJsonPath);
    // JSON that parses to null, a string or an array is no manifest either, so a successful read
    // alone isn't enough here.
    const manifest: Readonly<Record<string, unknown>> | undefined =
      read.isOk && typeof read.value === "object" && read.value && !Array.isArray(read.value)
        ? (read.value as Readonly<Record<string, unknown>>)
        : undefined;
    // A manifest in a folder "notes" without a usable name gives the id "notes", so there is an id
    // even when nothing could be read.
    const id = toFilledText(manifest?.name) ?? getBasename(getDirname(packageJsonPath));
    const { name: author, email: authorEmail } = toPerson(manifest?.author);
    // Only asked for when there is no manifest, so a read that went well means here that the
    // content had the wrong shape.
    const getReason = () => {
      if (read.isOk) {
        return "not a package.json";
      }

      return isErrorObject(read.error) ? read.error.message : String(read.error);
    };

    // A policy's reason goes before the one for being turned off. Only the policy's reason bars
    // turning on, so an extension that was turned off after trouble can still be given another try
    // by the user.
    return {
      id,
      packageJsonPath,
      version: toFilledText(manifest?.version),
      description: toFilledText(manifest?.description),
      author,
      authorEmail,
      repositoryUrl: toRepositoryAddress(manifest?.repository),
      license: toFilledText(manifest?.license),
      status: getStatus(extension, !manifest, running),
      errorMessage: manifest
        ? running?.errorMessage
        : `Failed to read package.json: ${getReason()}`,
      withheldBecause: extension.withheldBecause ?? extension.turnedOffBecause,
      mayBeTurnedOn: !extension.withheldBecause,
      ungoverned: manifest?.[ungovernedExtensionManifestFlag] === true,
      uninstall: () => di.inject(uninstallInstalledExtensionInjectionToken)(packageJsonPath, id),
      setDisabled: (disabled) =>
        di.inject(toggleInstalledExtensionDisabledInjectionToken)(packageJsonPath, disabled),
    };
  };
});

export const localExtensionListingInjectable = provide(
  localExtensionListingInjectionToken,
  (di) => {
    const installed = di.inject(installedExtensionsInjectionToken);
    const getRuntimeStatus = di.inject(extensionRuntimeStatusInjectionToken);
    const getGeneration = di.inject(generationOfExtensionInjectionToken);
    const toLocalExtension = di.inject(toLocalExtensionInjectable);
    const none: readonly LocalExtension[] = [];

    return asyncComputed({
      getValueFromObservedPromise: async () => {
        // MobX tracks only what is read before the first await, so a map that is already loaded is
        // taken without waiting, which keeps the reads below tracked.
        const extensions =
          installed.reactive.current()?.values() ?? (await installed.promise()).values();

        return Promise.all(
          Array.from(extensions, (extension) => {
            // The result is dropped on purpose: the call makes the generation part of what this
            // computation reads, so that a change of it can have the manifest read again.
            getGeneration(extension.packageJsonPath);

            // The status is read here and passed in, because toLocalExtension awaits the file and
            // a read after that would go untracked.
            return toLocalExtension(extension, getRuntimeStatus(extension.packageJsonPath).get());
          }),
        );
      },
      valueWhenPending: none,
      betweenUpdates: "show-latest-value",
    });
  },
);
