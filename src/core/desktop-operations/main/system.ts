/*
 * Connects the application to what the operating system offers: login items, URL schemes, the
 * tray, the file manager and waking from sleep. The login item and the URL scheme build on one
 * shared description of the application. News of a wake-up travels from the system through
 * `onPowerResume` to a message channel for the windows.
 */
import { join } from "node:path";
import {
  afterApplicationIsLoadedInjectionToken,
  applicationInformationToken,
  onClosingOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";
import type { DesktopApplication } from "#desktop/main/system/desktop-entry.ts";
import { getOwnCommand } from "#desktop/main/system/installation.ts";
import { setLoginItem } from "#desktop/main/system/login-item.ts";
import { showInFileManager } from "#desktop/main/system/open-externally.ts";
import { onResume } from "#desktop/main/system/power.ts";
import { runProgram } from "#desktop/main/system/run-program.ts";
import { handleUrlScheme } from "#desktop/main/system/url-scheme.ts";
import { showTrayIcon as showIcon } from "#desktop/main/tray/tray-icon.ts";
import {
  powerResumeChannel,
  showItemInFolderInjectionToken,
  usingArm64TranslationInjectionToken,
} from "../contracts.ts";
import {
  getPathToApplicationInjectable,
  onPowerResumeInjectable,
  setAsDefaultProtocolClientInjectable,
  setLoginItemSettingsInjectable,
  showTrayIconInjectable,
} from "./contracts.ts";
import { implement, implementForWindows } from "./implement.ts";

/** This application, as the system is to start it. */
export const desktopApplicationInjectable = getInjectable({
  id: "desktop-application",
  causesSideEffects: true,
  // The name serves as both the id and the window class, so changing it changes both. The product
  // name is used for `name` alone.
  instantiate: (di): DesktopApplication => {
    const { name, productName } = di.inject(applicationInformationToken);

    return {
      id: name,
      name: productName,
      command: getOwnCommand(),
      icon: join(di.inject(getPathToApplicationInjectable)(), "static", "icon.svg"),
      windowClass: name,
    };
  },
});

export const setLoginItemSettings = implement(
  setLoginItemSettingsInjectable,
  (di) =>
    async ({ openAtLogin, args }) => {
      const application = di.inject(desktopApplicationInjectable);
      // Builds a new array so that the shared description stays as it is. With the command ["app"]
      // and the arguments ["--hidden"], the login item gets ["app", "--hidden"], while the URL
      // scheme still gets ["app"].
      const command = [...application.command, ...args];
      await setLoginItem({ ...application, command }, openAtLogin);
    },
);

export const setAsDefaultProtocolClient = implement(
  setAsDefaultProtocolClientInjectable,
  (di) => (scheme) => handleUrlScheme(scheme, di.inject(desktopApplicationInjectable)),
);

export const showTrayIcon = implement(showTrayIconInjectable, () => (options) => showIcon(options));

export const showItemInFolder = implementForWindows(showItemInFolderInjectionToken, (di) =>
  di.inject(withOrphanPromiseForInjectionToken)("show-item-in-folder")((path: string) =>
    showInFileManager(path),
  ),
);

/**
 * macOS answers "1" for a process that runs translated on an ARM processor. The output ends in a
 * line break, hence the trim. On other platforms the first condition gives false and no program is
 * run, and a missing output also counts as false.
 */
export const usingArm64Translation = implementForWindows(
  usingArm64TranslationInjectionToken,
  () => async () =>
    process.platform === "darwin" &&
    (await runProgram("sysctl", ["-n", "sysctl.proc_translated"]))?.trim() === "1",
);

/**
 * What `onResume` returns has to be passed on, because the startable below uses it as its stopper.
 */
export const onPowerResume = implement(
  onPowerResumeInjectable,
  () => (listener) => onResume(listener),
);

/**
 * Windows are told only between the end of loading and the start of closing, so no message is sent
 * before the application has loaded.
 */
export const tellingWindowsOfPowerResume = getTemporalStartableStoppable({
  id: "telling-windows-of-power-resume",
  // Starting returns the result of `onPowerResume`, which is what gets called to stop. A body in
  // braces without a return would leave the listener in place.
  getStartAndGetStopper: (di) => () =>
    di.inject(onPowerResumeInjectable)(() =>
      di.inject(sendMessageToChannelInjectionToken)(powerResumeChannel),
    ),
  whenToStart: afterApplicationIsLoadedInjectionToken,
  whenToStop: onClosingOfApplicationInjectionToken,
});
