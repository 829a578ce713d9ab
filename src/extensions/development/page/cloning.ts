/*
 * Clones the repository of an extension into the folder of local extensions, installs its packages
 * and builds it with npm, installs it as a local extension and opens it for editing. Before git
 * runs, `clone` goes through what can stop it: the rules for extensions, git, the address, npm and
 * the user's consent. A clone that is already there is just opened. The steps report failures as
 * an outcome with a reason, which `failure` also shows to the user, and the outer `clone` tells of
 * the outcome.
 */
import { computed, when } from "mobx";
import {
  getDirnameOfPathInjectionToken,
  joinPathsInjectionToken,
  withOrphanPromiseForInjectionToken,
} from "#core/basics/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import {
  showErrorNotificationInjectionToken,
  showInfoNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { extensionGovernanceInjectionToken } from "#extensions/governance/contracts.ts";
import {
  type CloneAvailability,
  type CloneOutcome,
  confirmTurningOnLocalExtensionInjectionToken,
  installExtensionSilentlyInjectionToken,
  localExtensionCloningInjectionToken,
  localExtensionListingInjectionToken,
  localExtensionsDirectoryInjectionToken,
} from "#extensions/local/contracts.ts";
import {
  noLocalExtensions,
  notInSafeMode,
  tellOfLocalExtensionsInjectable,
} from "#extensions/local/page/contracts.ts";
import { toRepositoryAddress } from "#extensions/registry/contracts.ts";
import { extensionInstallationIsBlockedInjectionToken } from "#extensions/runtime/contracts.ts";
import {
  findObstacleToPackagesInjectable,
  npmSettingsForPackagesInjectionToken,
} from "#extensions/toolkit/contracts.ts";
import { pathExistsInjectable, readJsonFileInjectable } from "#storage/file-system/contracts.ts";
import { runProgramInjectionToken } from "#terminal/programs/contracts.ts";
import {
  npmIsInstalledInjectionToken,
  runNpmInjectable,
  tailOf,
  toCloneAddress,
} from "../contracts.ts";
import { gitIsInstalledInjectable } from "./npm.ts";
import { tellThatNpmIsMissingInjectable } from "./npm-missing.tsx";
import { openExtensionForDevelopmentInjectable } from "./terminal.tsx";

export const cloneFailedNotificationId = "local-extension-clone-failed";
export const clonedNotificationId = "local-extension-cloned";
const cloningNotificationId = "local-extension-cloning";
const alreadyClonedNotificationId = "local-extension-already-cloned";

/**
 * An array is an object too, and the JSON of a package.json can be one.
 */
export const isRecord = (value: unknown): value is Readonly<Record<string, unknown>> =>
  isObject(value) && !Array.isArray(value);

type NamedClone = {
  readonly name: string;
  readonly directoryPath: string;
  readonly uiOrigin: string;
};

/** A folder for a clone that is not there yet. */
export const cloneDirectoryForInjectable = make("clone-directory-for", (di) => {
  const joinPaths = di.inject(joinPathsInjectionToken);
  const parent = di.inject(localExtensionsDirectoryInjectionToken);

  return async (name: string): Promise<string> => {
    const path = joinPaths(parent, name.replace(/^@[^/]*\//, ""));
    let free = path;

    // If "helper" is taken, this tries "helper-2", then "helper-3", until a path is free. It
    // creates nothing, as git makes the folder.
    for (let number = 2; await di.inject(pathExistsInjectable)(free); number += 1) {
      free = `${path}-${number}`;
    }

    return free;
  };
});

/** The folder of a local extension that was cloned from this address. Its name alone says little: anybody may give it. */
export const findCloneInjectable = make("find-clone", (di) => {
  const { value: listing, pending } = di.inject(localExtensionListingInjectionToken);
  const getDirname = di.inject(getDirnameOfPathInjectionToken);
  const runProgram = di.inject(runProgramInjectionToken);

  return async (name: string, repositoryUrl: string): Promise<string | undefined> => {
    // A listing that is still loading could lack the clone, and a second one would be made.
    await when(() => !pending.get());
    const address = toRepositoryAddress(repositoryUrl);

    for (const { id, packageJsonPath } of listing.get()) {
      const directoryPath = getDirname(packageJsonPath);
      // Git is only asked about entries with the right name; for the others `origin` is false.
      const origin =
        id === name &&
        (await runProgram("git", ["config", "remote.origin.url"], { cwd: directoryPath }));

      // Both sides are compared in the form that `toRepositoryAddress` gives them. Without the
      // check of `address`, two addresses that give nothing would count as equal.
      if (origin && address && toRepositoryAddress(origin.standardOutput) === address) {
        return directoryPath;
      }
    }

    return undefined;
  };
});

/**
 * Callers don't wait for the editor to open, and the outcome of a clone doesn't depend on it.
 */
export const openForEditingInjectable = make("open-clone-for-editing", (di) =>
  di.inject(withOrphanPromiseForInjectionToken)("open-clone-for-editing")(
    ({ name, directoryPath, uiOrigin }: NamedClone) =>
      di.inject(openExtensionForDevelopmentInjectable)({
        extensionDir: directoryPath,
        extensionId: name,
        uiOrigin,
        automatic: true,
      }),
  ),
);

export const finishCloneInjectable = make("finish-clone", (di) => {
  const runNpm = di.inject(runNpmInjectable);
  const settings = di.inject(npmSettingsForPackagesInjectionToken);
  const [showError] = di.injectMany(showErrorNotificationInjectionToken);
  const [showSuccess] = di.injectMany(showSuccessNotificationInjectionToken);

  // Shows the reason and builds the outcome in one go, so a caller only has to return it. `clone`
  // below uses it too, for what goes wrong before npm runs.
  const failure = (name: string, reason: string): CloneOutcome => {
    showError?.(`Could not clone ${name}: ${reason}`, { id: cloneFailedNotificationId });

    return { outcome: "failed", reason };
  };

  /** Gives the reason when it fails. */
  const run = async (args: readonly string[], cwd: string) => {
    const { exitCode, output } = await runNpm(args, { cwd, settings });

    if (exitCode === 0) {
      return undefined;
    }

    // Without an exit code npm never ran, so there is no output to quote.
    return exitCode === undefined
      ? "npm could not be started."
      : `npm ${args.join(" ")} failed:\n${tailOf(output)}`;
  };

  return {
    failure,

    finishClone: async (clone: NamedClone): Promise<CloneOutcome> => {
      const { name, directoryPath } = clone;
      const packageJsonPath = di.inject(joinPathsInjectionToken)(directoryPath, "package.json");
      const read = await di.inject(readJsonFileInjectable)(packageJsonPath);

      // The repository can hold anything, so this is checked before npm runs in it.
      if (!read.isOk || !isRecord(read.value)) {
        return failure(name, `${directoryPath} has no package.json to install an extension from.`);
      }

      const { scripts } = read.value;
      // `??` goes on to the build only when the install gave no reason. A package without a build
      // script counts as built.
      const reason =
        (await run(["install"], directoryPath)) ??
        (isRecord(scripts) && typeof scripts.build === "string"
          ? await run(["run", "build"], directoryPath)
          : undefined);

      if (reason !== undefined) {
        return failure(name, reason);
      }

      const installed = await di.inject(installExtensionSilentlyInjectionToken)(packageJsonPath);

      // A failure here doesn't undo the clone: the folder is there and can be edited, so the
      // outcome stays "cloned". The error takes the notification id of the success.
      if (installed.isOk) {
        showSuccess?.(`${name} was cloned into ${directoryPath} and installed.`, {
          id: clonedNotificationId,
        });
      } else {
        showError?.(installed.error.message, { id: clonedNotificationId });
      }

      di.inject(openForEditingInjectable)(clone);

      return { outcome: "cloned", directoryPath };
    },
  };
});

export const localExtensionCloningInjectable = getInjectable({
  id: "local-extension-cloning",
  injectionToken: localExtensionCloningInjectionToken,
  instantiate: (di) => {
    const isBlocked = di.inject(extensionInstallationIsBlockedInjectionToken);
    const { localExtensionsAllowed, permissionFor } = di.inject(extensionGovernanceInjectionToken);
    const gitIsInstalled = di.inject(gitIsInstalledInjectable);
    const { finishClone, failure } = di.inject(finishCloneInjectable);
    // The fallback returns a function as well, so `hide` can be called without a check.
    const showInfo = di.injectMany(showInfoNotificationInjectionToken)[0] ?? (() => () => {});
    const tell = di.inject(tellOfLocalExtensionsInjectable);

    const forbidden = (reason: string): CloneAvailability => ({
      available: false,
      because: "forbidden",
      reason,
    });

    // Gives nothing while git is still being looked for. What forbids the clone comes before that,
    // so a refusal doesn't have to wait for git.
    const availabilityFor = (name: string) =>
      computed((): CloneAvailability | undefined => {
        if (isBlocked) {
          return forbidden(notInSafeMode);
        }

        if (!localExtensionsAllowed.get()) {
          return forbidden(noLocalExtensions);
        }

        const permission = permissionFor(name).get();

        if (!permission.permitted) {
          return forbidden(permission.reason);
        }

        const hasGit = gitIsInstalled.get();

        if (hasGit === undefined) {
          return undefined;
        }

        return hasGit ? { available: true } : { available: false, because: "git-missing" };
      });

    const clone = async ({
      name,
      repositoryUrl,
      uiOrigin,
    }: {
      readonly name: string;
      readonly repositoryUrl: string;
      readonly uiOrigin: string;
    }): Promise<CloneOutcome> => {
      // Asks anew, as the rules may have changed since the caller last looked at the availability.
      const availability = availabilityFor(name).get();

      if (!availability?.available) {
        return failure(
          name,
          availability?.because === "forbidden" ? availability.reason : "Git is not installed.",
        );
      }

      // Comes before the checks of npm and the consent, as opening a clone that exists needs
      // neither.
      const clonePath = await di.inject(findCloneInjectable)(name, repositoryUrl);

      if (clonePath !== undefined) {
        showInfo(`${name} is already cloned into ${clonePath}. Opening it for editing.`, {
          id: alreadyClonedNotificationId,
        });
        di.inject(openForEditingInjectable)({ name, directoryPath: clonePath, uiOrigin });

        return { outcome: "already-cloned", directoryPath: clonePath };
      }

      // From here on the address is meant for git, so it has to be of a kind that `toCloneAddress`
      // lets through.
      const address = toCloneAddress(repositoryUrl);

      if (!address.isOk) {
        return failure(name, address.error);
      }

      const npmIsInstalled = di.inject(npmIsInstalledInjectionToken);
      // Nothing means that the search for npm hasn't ended, which must not be taken for a missing
      // npm.
      await when(() => npmIsInstalled.get() !== undefined);

      if (!npmIsInstalled.get()) {
        await di.inject(tellThatNpmIsMissingInjectable)(`clone ${name}`);

        // The user has just been told what is missing, so this is no failure with a notification
        // of its own.
        return { outcome: "cancelled" };
      }

      const obstacle = await di.inject(findObstacleToPackagesInjectable)();

      if (obstacle !== undefined) {
        return failure(name, obstacle);
      }

      // The last hurdle, so that the user is asked only when nothing else stands in the way.
      const goesOn = await di.inject(confirmTurningOnLocalExtensionInjectionToken)({
        name,
        uiOrigin,
        going: "installed",
      });

      if (!goesOn) {
        return { outcome: "cancelled" };
      }

      // Chosen after the consent, as the dialog can stay open for long and the path could be taken
      // meanwhile.
      const directoryPath = await di.inject(cloneDirectoryForInjectable)(name);
      const hide = showInfo(
        `Cloning ${name} from ${address.value} into ${directoryPath}. Installing its dependencies and building it can take a while.`,
        { id: cloningNotificationId, timeout: 0 },
      );

      try {
        // `--` ends the options of git, so the address and the folder are read as such, whatever
        // they begin with.
        const { exitCode, output } = await di.inject(runProgramInjectionToken)(
          "git",
          ["clone", "--", address.value, directoryPath],
          // Nobody would see it ask for a password.
          { env: { GIT_TERMINAL_PROMPT: "0" } },
        );

        if (exitCode !== 0) {
          return failure(
            name,
            exitCode === undefined ? "Git could not be started." : tailOf(output),
          );
        }

        // The `await` matters: without it, `finally` would hide the progress notification while
        // npm is still at work.
        return await finishClone({ name, directoryPath, uiOrigin });
      } finally {
        hide();
      }
    };

    return {
      availabilityFor,
      clone: async (request) => {
        const outcome = await clone(request);
        const { name: extensionName, uiOrigin } = request;

        // A cancelled clone is told as neither an error nor a success.
        if (outcome.outcome === "failed") {
          tell("clone-error", true, { extensionName, uiOrigin });
        } else if (outcome.outcome !== "cancelled") {
          tell("clone-success", true, {
            extensionName,
            uiOrigin,
            alreadyCloned: outcome.outcome === "already-cloned",
          });
        }

        return outcome;
      },
    };
  },
});
