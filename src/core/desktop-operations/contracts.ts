import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import { getMessageChannel } from "#core/messaging/contracts.ts";
import type { MaybeReactive } from "#core/utilities/reactive/reactive.ts";
import type {
  OpenDialogAnswer,
  OpenDialogOptions,
  SaveDialogAnswer,
  SaveDialogOptions,
} from "#desktop/contracts.ts";

// What every process can ask of the desktop. What concerns more than a page, main does for windows.

/** Opens a web address in the user's browser. Rejects for addresses that are not http or https. */
export const openLinkInBrowserInjectionToken =
  getServiceInjectionToken<(url: string) => Promise<void>>("open-link-in-browser");

export const bringApplicationToFrontInjectionToken = getServiceInjectionToken<() => void>(
  "bring-application-to-front",
);

/** Shows a file or folder in the user's file manager. */
export const showItemInFolderInjectionToken =
  getServiceInjectionToken<(path: string) => void>("show-item-in-folder");

/** Opens the browser's developer tools in the window that the user is in, or closes them. */
export const toggleDeveloperToolsPanelInjectionToken = getServiceInjectionToken<() => void>(
  "toggle-developer-tools-panel",
);

/** Gives back what pages no longer use. The browser does so by itself only while they are busy. */
export const releaseMemoryOfPagesInjectionToken =
  getServiceInjectionToken<() => void>("release-memory-of-pages");

/** Whether the system translates the application to run it on its processor. */
export const usingArm64TranslationInjectionToken =
  getServiceInjectionToken<() => Promise<boolean>>("using-arm64-translation");

/** The request by which main has a page close its application. */
export const closeApplicationRequest = "close-application";

/** The request by which main learns what the user would lose with a page, by the names that he knows. */
export const unsavedTextsRequest = "unsaved-texts";

// Only in windows: what belongs to the page

/** Nobody waits for the copying: a failure is only logged. */
export const copyToClipboardInjectionToken =
  getServiceInjectionToken<(text: string) => void>("copy-to-clipboard");

export const readClipboardTextInjectionToken =
  getServiceInjectionToken<() => Promise<string>>("read-clipboard-text");

/** The path of a file that the user dropped or chose; empty for one that was made in the page. */
export const getPathForFileInjectionToken =
  getServiceInjectionToken<(file: File) => Promise<string>>("get-path-for-file");

// Dialogs, which stand in the window that the user is in

/** Lets the user pick files, or folders with the property "openDirectory". */
export const openPathPickingDialogInjectionToken = getServiceInjectionToken<
  (options: OpenDialogOptions) => Promise<OpenDialogAnswer>
>("open-path-picking-dialog");

/** Lets the user say where to save a file. The saving is the caller's. */
export const showFileSaveDialogInjectionToken =
  getServiceInjectionToken<(options: SaveDialogOptions) => Promise<SaveDialogAnswer>>(
    "show-file-save-dialog",
  );

// Ending and starting again

/** Tells where in the user interface a restart was asked for, for example "error-page". */
export type RestartRequest = { readonly uiOrigin: string };

/** Only in windows. */
export const requestQuitOfAppInjectionToken = getServiceInjectionToken<() => Promise<void>>(
  "request-quit-of-app-injection-token",
);

/** Only in windows. */
export const requestRestartOfAppInjectionToken = getServiceInjectionToken<() => Promise<void>>(
  "request-restart-of-app-injection-token",
);

export const requestRestartOfAppInSafeModeInjectionToken = getServiceInjectionToken<
  (request: RestartRequest) => void
>("request-restart-of-app-in-safe-mode");

export const requestRestartOfAppOutOfSafeModeInjectionToken = getServiceInjectionToken<
  (request: RestartRequest) => void
>("request-restart-of-app-out-of-safe-mode");

/** Main tells every window that the machine has woken up, where connections may have broken unnoticed. */
export const powerResumeChannel = getMessageChannel("power-resume");

/** HTTP headers that go along when the application asks for newer versions of itself. */
export const autoUpdaterRequestHeadersToken = getInjectionToken2<
  () => Readonly<Record<string, MaybeReactive<string | undefined>>>
>({ id: "auto-updater-request-headers", cardinality: "zero-or-many" })();
