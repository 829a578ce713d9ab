/*
 * Implements what main can ask of the system before the shell is ready: named folders, the command
 * line, the application's own folder and the locale. Each injectable fills a token from the
 * contracts, so that consumers depend on the token alone.
 */
import { dirname } from "node:path";
import { getInjectable } from "#core/container/injectable.ts";
import { appNameInjectable, ostrelResourcesDirInjectable } from "#core/platform/contracts.ts";
import { createCommandLine } from "#desktop/main/system/command-line.ts";
import { systemLocale } from "#desktop/main/system/locale.ts";
import { createNamedFolders } from "#desktop/main/system/named-folders.ts";
import {
  getCommandLineSwitchInjectable,
  getCurrentLocaleInjectable,
  getNamedAppPathInjectable,
  getPathToApplicationInjectable,
  hasCommandLineSwitchInjectable,
  setNamedAppPathInjectable,
  shouldStartHiddenInjectable,
} from "./contracts.ts";
import { implement } from "./implement.ts";

/**
 * Reading and setting a folder both take their function from this injectable, and use it detached
 * from the object.
 */
export const namedFoldersInjectable = getInjectable({
  id: "named-folders",
  causesSideEffects: true,
  instantiate: (di) => createNamedFolders(di.inject(appNameInjectable)),
});

export const getNamedAppPath = getInjectable({
  id: "get-named-app-path",
  injectionToken: getNamedAppPathInjectable,
  instantiate: (di) => di.inject(namedFoldersInjectable).get,
});

export const setNamedAppPath = getInjectable({
  id: "set-named-app-path",
  injectionToken: setNamedAppPathInjectable,
  instantiate: (di) => di.inject(namedFoldersInjectable).set,
});

export const getPathToApplication = getInjectable({
  id: "get-path-to-application",
  injectionToken: getPathToApplicationInjectable,
  // The parent of the resources folder: "/opt/some/resources" gives "/opt/some".
  instantiate: (di) => () => dirname(di.inject(ostrelResourcesDirInjectable)),
});

export const getCommandLineSwitch = implement(
  getCommandLineSwitchInjectable,
  () => createCommandLine().valueOf,
);

export const hasCommandLineSwitch = implement(
  hasCommandLineSwitchInjectable,
  () => createCommandLine().hasSwitch,
);

/**
 * The inner function looks at the command line anew on each call, for the switch "hidden".
 */
export const shouldStartHidden = implement(
  shouldStartHiddenInjectable,
  () => () => createCommandLine().hasSwitch("hidden"),
);

export const getCurrentLocale = implement(getCurrentLocaleInjectable, () => () => systemLocale());
