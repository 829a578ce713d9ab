/*
 * Turns a name into an extension on the disk: looks for obstacles, asks the user, writes the
 * folder, then starts the installation. The steps up to the writing hand on a Result, so the first
 * failure ends the run with an id and a message. The returned function turns that into a
 * notification, and gives its caller the paths or undefined. Installing and the check of packages
 * are started without waiting, so the paths can come back before either has ended.
 */
import {
  joinPathsInjectionToken,
  withOrphanPromiseForInjectionToken,
} from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import {
  showErrorNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { extensionGovernanceInjectionToken } from "#extensions/governance/contracts.ts";
import {
  confirmTurningOnLocalExtensionInjectionToken,
  installExtensionSilentlyInjectionToken,
  localExtensionsDirectoryInjectionToken,
} from "#extensions/local/contracts.ts";
import { extensionInstallationIsBlockedInjectionToken } from "#extensions/runtime/contracts.ts";
import { findObstacleToPackagesInjectable } from "#extensions/toolkit/contracts.ts";
import { pathExistsInjectable } from "#storage/file-system/contracts.ts";
import { type ScaffoldPaths, scaffoldPathsFor } from "../contracts.ts";
import { isExtensionName, whyNoExtensionName } from "../extension-name.ts";
import { type ScaffoldError, writeScaffoldFilesInjectable } from "./writing.ts";

/**
 * Marks the one error that is the user's own answer, so that it can be told from failures below.
 */
const turnedDown = "extension-scaffolding-turned-down";

export const notifyScaffoldSuccessInjectable = make(
  "notify-scaffold-success",
  (di) =>
    ({ directoryPath }: ScaffoldPaths) =>
      di.injectMany(showSuccessNotificationInjectionToken)[0]?.(
        `Extension scaffolded at ${directoryPath}.`,
        { id: "extension-scaffolded-successfully" },
      ),
);

/** Makes a new extension on this computer, and installs it. */
export const scaffoldExtensionOnCommandInjectable = make("scaffold-extension-on-command", (di) => {
  // Read once, when this injectable is made. Whether local extensions are allowed is read anew in
  // each call, through get().
  const isBlocked = di.inject(extensionInstallationIsBlockedInjectionToken);
  const { localExtensionsAllowed } = di.inject(extensionGovernanceInjectionToken);
  const install = di.inject(withOrphanPromiseForInjectionToken)("install-scaffolded-extension")(
    di.inject(installExtensionSilentlyInjectionToken),
  );

  const tellOfObstacle = di.inject(withOrphanPromiseForInjectionToken)(
    "tell-of-obstacle-to-packages",
  )(async () => {
    // The extension is written by now, so an obstacle found here is told to the user and undoes
    // nothing.
    const obstacle = await di.inject(findObstacleToPackagesInjectable)();

    if (obstacle !== undefined) {
      di.injectMany(showErrorNotificationInjectionToken)[0]?.(obstacle, {
        id: "extension-packages-not-served",
      });
    }
  });

  // Gives the first obstacle it meets. The disk is asked last, so a name such as "../notes" is
  // refused for its form before its path is looked up.
  const getObstacle = async (
    name: string,
    directoryPath: string,
  ): Promise<ScaffoldError | undefined> => {
    if (isBlocked) {
      return {
        id: "extension-scaffolding-prevented-by-safe-mode",
        message: `Cannot scaffold "${name}" while Ostrel is running in safe mode.`,
      };
    }

    if (!localExtensionsAllowed.get()) {
      return {
        id: "extension-scaffolding-prevented-by-organization",
        message: `Cannot create "${name}": your organization does not allow local extensions.`,
      };
    }

    if (!isExtensionName(name)) {
      return { id: "extension-name-invalid", message: whyNoExtensionName };
    }

    return (await di.inject(pathExistsInjectable)(directoryPath))
      ? {
          id: "extension-folder-exists",
          message: `There is a folder ${directoryPath} already. Choose another name, or remove it.`,
        }
      : undefined;
  };

  const scaffold = async (name: string): Promise<Result<ScaffoldPaths, ScaffoldError>> => {
    const directoryPath = di.inject(joinPathsInjectionToken)(
      di.inject(localExtensionsDirectoryInjectionToken),
      name,
    );
    const obstacle = await getObstacle(name, directoryPath);

    if (obstacle) {
      return result.error(obstacle);
    }

    // Asked once nothing else stands in the way, so that the user doesn't agree to something that
    // is refused right after.
    const goesOn = await di.inject(confirmTurningOnLocalExtensionInjectionToken)({
      name,
      uiOrigin: "settings",
      going: "installed",
    });

    if (!goesOn) {
      return result.error({ id: turnedDown, message: `Not creating "${name}".` });
    }

    // Without replaces, which is false by default, the writer isn't told to put this in the place
    // of another folder.
    return di.inject(writeScaffoldFilesInjectable)({
      name,
      paths: scaffoldPathsFor(directoryPath),
    });
  };

  return async ({ name }: { readonly name: string }): Promise<ScaffoldPaths | undefined> => {
    const scaffolded = await scaffold(name);

    if (scaffolded.isOk) {
      install(scaffolded.value.packageJsonPath);
      di.inject(notifyScaffoldSuccessInjectable)(scaffolded.value);
      tellOfObstacle();

      return scaffolded.value;
    }

    const { id, message } = scaffolded.error;

    // Whoever has just said no needs no notification of it.
    if (id !== turnedDown) {
      di.injectMany(showErrorNotificationInjectionToken)[0]?.(message, { id });
    }

    return undefined;
  };
});
