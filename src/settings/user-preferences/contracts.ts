import type { IComputedValue } from "mobx";
import type { Runnable } from "#core/application/contracts.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import {
  getInjectionToken,
  getInjectionToken2,
  getServiceInjectionToken,
} from "#core/container/injection-token.ts";
import { currentTimezoneInjectable } from "#core/platform/contracts.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import { isBoolean, isString } from "#core/utilities/values/guards.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import type {
  PersistentStorage,
  PersistentStorageMigration,
} from "#storage/configuration-stores/contracts.ts";
import {
  defaultSyncedKubeconfigsInjectable,
  type SyncedKubeconfig,
} from "./default-synced-kubeconfigs.ts";
import { getPreferenceInjectables } from "./get-preference-injectables.ts";
import { isAtLeast, isListOf, isMatchOrId, isOneOf, isSyncedKubeconfig } from "./stored-values.ts";
import { updateChannel } from "./update-channel.ts";

export type { SyncedKubeconfig };

/** The theme of the computer's mode, or one that the user has chosen. */
export type ColorTheme =
  | { readonly matchSystemTheme: true }
  | { readonly matchSystemTheme: false; readonly ostrelThemeId: string };

export type TerminalTheme =
  | { readonly matchOstrelTheme: true }
  | { readonly matchOstrelTheme: false; readonly themeId: string };

export const colorThemeDefaultConfig: ColorTheme = {
  matchSystemTheme: false,
  ostrelThemeId: "ostrel-dark",
};
export const terminalThemeDefaultConfig: TerminalTheme = { matchOstrelTheme: true };

export const editorLineNumbers = ["on", "off", "relative", "interval"] as const;
export const defaultEditorLineNumber: (typeof editorLineNumbers)[number] = "on";

export const editorMinimapSide = ["right", "left"] as const;
export const defaultEditorMinimapSide: (typeof editorMinimapSide)[number] = "right";

export const defaultTerminalFontFamily = "RobotoMono";
export const defaultEditorFontFamily = "RobotoMono, monospace";

const flag = { isRawValid: isBoolean };
const text = { isRawValid: isString };

/** All preferences, in the shape and the order in which the file holds them. */
export const preferences = getInjectableBunch({
  allowErrorReporting: getPreferenceInjectables("allow-error-reporting", true),
  allowUntrustedCAs: getPreferenceInjectables("allow-untrusted-cas", false, flag),
  bypassOstrelKubeApiProxy: getPreferenceInjectables("bypass-ostrel-kube-api-proxy", false, flag),
  colorTheme: getPreferenceInjectables<ColorTheme>("color-theme", colorThemeDefaultConfig, {
    isRawValid: isMatchOrId("matchSystemTheme", "ostrelThemeId"),
  }),
  downloadBinariesPath: getPreferenceInjectables("download-binaries-path", "", text),
  downloadKubectlBinaries: getPreferenceInjectables("download-kubectl-binaries", true, flag),
  downloadMirror: getPreferenceInjectables("download-mirror", "default", text),
  shell: getPreferenceInjectables("shell", "", text),
  shellArgs: getPreferenceInjectables<readonly string[]>("shell-args", [], {
    isRawValid: isListOf(isString),
  }),
  kubectlBinariesPath: getPreferenceInjectables("kubectl-binaries-path", "", text),
  helmDriver: getPreferenceInjectables("helm-driver", "secret"),
  terminalTheme: getPreferenceInjectables<TerminalTheme>(
    "terminal-theme",
    terminalThemeDefaultConfig,
    {
      isRawValid: isMatchOrId("matchOstrelTheme", "themeId"),
    },
  ),
  openAtLogin: getPreferenceInjectables("open-at-login", false, flag),
  terminalCopyOnSelect: getPreferenceInjectables("terminal-copy-on-select", false, flag),
  localeTimezone: getPreferenceInjectables("locale-timezone", currentTimezoneInjectable, text),
  editorConfiguration: getInjectableBunch({
    lineNumbers: getPreferenceInjectables<(typeof editorLineNumbers)[number]>(
      "editor-line-numbers",
      defaultEditorLineNumber,
      {
        isRawValid: isOneOf(editorLineNumbers),
      },
    ),
    tabSize: getPreferenceInjectables("editor-tab-size", 2, { isRawValid: isAtLeast(1) }),
    fontSize: getPreferenceInjectables("editor-font-size", 12, { isRawValid: isAtLeast(10) }),
    fontFamily: getPreferenceInjectables("editor-font-family", defaultEditorFontFamily, text),
    minimap: getInjectableBunch({
      side: getPreferenceInjectables<(typeof editorMinimapSide)[number]>(
        "editor-minimap-side",
        defaultEditorMinimapSide,
        {
          isRawValid: isOneOf(editorMinimapSide),
        },
      ),
      enabled: getPreferenceInjectables("editor-minimap-enabled", true, flag),
    }),
  }),
  tablesConfig: getInjectableBunch({
    rowLineHeight: getPreferenceInjectables("tables-row-line-height", 17, {
      isRawValid: isAtLeast(1),
    }),
    searchHistoryLimit: getPreferenceInjectables("tables-search-history-limit", 20),
    searchFavoritesLimit: getPreferenceInjectables("tables-search-favorites-limit", 20),
  }),
  terminalConfig: getInjectableBunch({
    fontSize: getPreferenceInjectables("terminal-font-size", 12, { isRawValid: isAtLeast(10) }),
    fontFamily: getPreferenceInjectables("terminal-font-family", defaultTerminalFontFamily, text),
  }),
  syncKubeconfigEntries: getPreferenceInjectables<readonly SyncedKubeconfig[]>(
    "sync-kubeconfig-entries",
    defaultSyncedKubeconfigsInjectable,
    { isRawValid: isListOf(isSyncedKubeconfig) },
  ),
  updateChannel,
  enableTabsColourDifference: getPreferenceInjectables(
    "enable-cluster-color-difference",
    true,
    flag,
  ),
  httpsProxy: getPreferenceInjectables<string | undefined>("legacy-https-proxy", undefined, text),
});

// The observable box of each preference: `di.inject(openAtLoginInjectable).set(true)` is all it takes to
// store it and to tell the other processes.

export const allowErrorReportingInjectable = preferences.allowErrorReporting.state;
/** Whether any certificate authority is trusted, but for the traffic of clusters. */
export const allowUntrustedCAsInjectable = preferences.allowUntrustedCAs.state;
/** Whether kubectl and helm reach clusters without the application's own proxy. */
export const bypassOstrelKubeApiProxyInjectable = preferences.bypassOstrelKubeApiProxy.state;
export const colorThemeInjectable = preferences.colorTheme.state;
/** An empty text stands for the application's own folder of binaries. */
export const downloadBinariesPathInjectable = preferences.downloadBinariesPath.state;
/** Whether each cluster gets a kubectl of its version. */
export const downloadKubectlBinariesInjectable = preferences.downloadKubectlBinaries.state;
export const downloadMirrorInjectable = preferences.downloadMirror.state;
/** The path of the terminals' shell. An empty text stands for the user's default shell. */
export const shellInjectable = preferences.shell.state;
export const shellArgsInjectable = preferences.shellArgs.state;
/** The user's own kubectl, for when none are downloaded. */
export const kubectlBinariesPathInjectable = preferences.kubectlBinariesPath.state;
export const helmDriverInjectable = preferences.helmDriver.state;
export const terminalThemeInjectable = preferences.terminalTheme.state;
export const openAtLoginInjectable = preferences.openAtLogin.state;
export const terminalCopyOnSelectInjectable = preferences.terminalCopyOnSelect.state;
export const localeTimezoneInjectable = preferences.localeTimezone.state;
export const editorLineNumbersInjectable = preferences.editorConfiguration.lineNumbers.state;
export const editorTabSizeInjectable = preferences.editorConfiguration.tabSize.state;
export const editorFontSizeInjectable = preferences.editorConfiguration.fontSize.state;
export const editorFontFamilyInjectable = preferences.editorConfiguration.fontFamily.state;
export const editorMinimapSideInjectable = preferences.editorConfiguration.minimap.side.state;
export const editorMinimapEnabledInjectable = preferences.editorConfiguration.minimap.enabled.state;
/** The height of a line in a table's row, in pixels and without the row's padding. */
export const tablesRowLineHeightInjectable = preferences.tablesConfig.rowLineHeight.state;
export const tablesSearchHistoryLimitInjectable = preferences.tablesConfig.searchHistoryLimit.state;
export const tablesSearchFavoritesLimitInjectable =
  preferences.tablesConfig.searchFavoritesLimit.state;
export const terminalFontSizeInjectable = preferences.terminalConfig.fontSize.state;
export const terminalFontFamilyInjectable = preferences.terminalConfig.fontFamily.state;
/** The kubeconfig files and folders whose clusters the catalog shows. */
export const syncKubeconfigEntriesInjectable = preferences.syncKubeconfigEntries.state;
/** Which releases the application is updated to. */
export const updateChannelPreferenceInjectable = preferences.updateChannel.state;
/** Whether clusters are told apart by their colours. */
export const enableClusterColorDifferenceInjectable = preferences.enableTabsColourDifference.state;
/**
 * The HTTPS proxy as older versions have stored it here. Who has taken it over and stored it elsewhere sets
 * it to `undefined`.
 */
export const legacyHttpsProxyPreferenceInjectable = preferences.httpsProxy.state;

export const allowUntrustedCAsUserPreferenceInjectionToken = getServiceInjectionToken<
  Reactive<boolean>
>("allow-untrusted-cas-user-preference");

/** The address that the path of a kubectl release is appended to: "/v1.31.9/bin/linux/amd64/kubectl". */
export const downloadMirrorUrlInjectable =
  getServiceInjectionToken<IComputedValue<string>>("download-mirror-url");

/** Brings back the default theme, for when the chosen one can't be applied. */
export const resetThemeInjectable = getServiceInjectionToken<() => void>("reset-theme");

/** Who reads preferences at the start waits for `waitUntilInitialized` first, with a time limit. */
export const userPreferencesPersistentStorageInjectable = getServiceInjectionToken<
  Promise<PersistentStorage>
>("user-preferences-persistent-storage");

/** Migrations of the file that holds the preferences. */
export const userPreferencesMigrationInjectionToken = getInjectionToken2<
  () => MaybePromise<PersistentStorageMigration>
>({ id: "user-preferences-migration", cardinality: "zero-or-many" })();

/** Runs in main before that file is read for the first time. */
export const userPreferencesPreMigrationInjectionToken = getInjectionToken<Runnable>({
  id: "user-preferences-pre-migration",
});
