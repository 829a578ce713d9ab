import type { IComputedValue } from "mobx";
import type { Feature } from "#core/container/features/feature.ts";
import type { FeatureDi } from "#core/container/features/feature-context.ts";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { ShowNotification } from "#core/notifications/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import type { ExtensionManifest } from "#extensions/kit/contracts.ts";

// Extensions run inside each window, as features of its container. An extension is known by the absolute path
// of its `package.json`.

export type Extension = {
  readonly packageJsonPath: string;
  readonly packageJson: ExtensionManifest;
  /** The name in the manifest. */
  readonly id: string;
};

export type InstallationError = {
  /** Also the id of the notification that tells of it. */
  readonly id: string;
  readonly message: string;
  /** Whether the package itself is broken. */
  readonly payload: { readonly causesCorruption: boolean };
};

/** Registers features where the caller wants them, or none if one fails, and gives what takes them out again. */
export type RegisterFeatures = (features: readonly Feature[]) => Disposer;

/** The function to give to an installation unless there is a reason for another. */
export const registerExtensionFeaturesInjectionToken = getServiceInjectionToken<RegisterFeatures>(
  "register-extension-features",
);

/** The container of the window itself. Extensions stand beside its features, not inside of one. */
export const containerOfWindowInjectionToken =
  getServiceInjectionToken<FeatureDi>("container-of-window");

/** Installs an extension into this window, and lets the caller say where its features go. */
export const installExtensionDirectlyInjectionToken = getServiceInjectionToken<
  (
    packageJsonPath: string,
    registerFeatures: RegisterFeatures,
  ) => Promise<Result<Extension, InstallationError>>
>("install-extension-directly");

export type ExtensionInstallation = {
  readonly packageJsonPath: string;
  /** The version that leaves first. Both may bring things of the same ids. */
  readonly replaces?: string | undefined;
};

type InstallExtension = (
  installation: ExtensionInstallation,
) => Promise<Result<Extension, InstallationError>>;

/** Installs an extension into this window, beside the window's own features. */
export const installExtensionHereInjectionToken =
  getServiceInjectionToken<InstallExtension>("install-extension-here");

/** Installs an extension into every window. Ends once it runs in this one, or can't. */
export const installExtensionEverywhereInjectionToken = getServiceInjectionToken<InstallExtension>(
  "install-extension-everywhere",
);

/** Takes an extension out of every window. Its files and its place in lists are the caller's. */
export const uninstallExtensionInjectionToken =
  getServiceInjectionToken<
    (extension: { readonly packageJsonPath: string }, extensionName: string) => void
  >("uninstall-extension");

/** Takes an extension out of this window alone, after an installation of it that is under way. */
export const uninstallExtensionOnCommandInjectionToken = getServiceInjectionToken<
  (extension: { readonly packageJsonPath: string }) => Promise<void>
>("uninstall-extension-on-command");

/**
 * Loads every window anew. An extension may have changed the code of the page, which no uninstalling undoes, so this
 * follows one that nobody trusts any more.
 */
export const reloadAllWindowsInjectionToken =
  getServiceInjectionToken<() => Promise<void>>("reload-all-windows");

/**
 * Has the next build of an extension run that may be built on this computer, also when none runs now. The next may be
 * there already, made after `since`, in milliseconds.
 */
export const watchExtensionInjectionToken =
  getServiceInjectionToken<(packageJsonPath: string, since?: number) => Promise<void>>(
    "watch-extension",
  );

/** Grows whenever the files of an extension have changed that this computer builds. To be read reactively. */
export const generationOfExtensionInjectionToken =
  getServiceInjectionToken<(packageJsonPath: string) => number>("generation-of-extension");

/** Lets extensions import what the application offers. Nobody who has none loads that. */
export const loadHostPackagesInjectionToken =
  getServiceInjectionToken<() => Promise<void>>("load-host-packages");

export type ExtensionRuntimeStatus = {
  readonly status: "enabled" | "failed" | "corrupted" | "incompatible";
  readonly errorMessage?: string | undefined;
};

/** Gives nothing for an extension that this window has not tried to install. */
export const extensionRuntimeStatusInjectionToken = getServiceInjectionToken<
  (packageJsonPath: string) => IComputedValue<ExtensionRuntimeStatus | undefined>
>("extension-runtime-status");

/** The installed extension that an error comes from. */
export const extensionOfErrorInjectionToken =
  getServiceInjectionToken<
    (error: unknown) => { readonly packageJsonPath: string; readonly name: string } | undefined
  >("extension-of-error");

/** Shows an error until the extension runs, which is named by its name or by the path of its `package.json`. */
export const showErrorOfExtensionInjectionToken =
  getServiceInjectionToken<
    (
      extension: string,
      message: Parameters<ShowNotification>[0],
      options: Parameters<ShowNotification>[1] & { readonly id: string },
    ) => void
  >("show-error-of-extension");

/**
 * The id of the error of an extension that took the window down and is not loaded again. Who loads many
 * shows no notification of it: the user is told already.
 */
export const extensionHeldBackAsMisbehavingId = "extension-held-back-as-misbehaving";

/** Whether the application runs in safe mode, where no extension is loaded. */
export const extensionInstallationIsBlockedInjectionToken = getServiceInjectionToken<boolean>(
  "extension-installation-is-blocked",
);

/** Whether this window has loaded the extensions that a store had. Each store brings such a flag. */
export const installedExtensionsAreLoadedInjectionToken = getInjectionToken2<
  () => IComputedValue<boolean>
>({ id: "installed-extensions-are-loaded", cardinality: "zero-or-many" })();

/** Keeps the installed extensions of an origin, and loads them at the start. */
export type ExtensionStore = {
  /** The origin, such as "local". */
  readonly installedAs: string;
  /** Whether its extensions may be built on this computer, and are run anew when they change. */
  readonly isWatched: boolean;
  readonly has: (packageJsonPath: string) => Promise<boolean>;
  /** Turns an extension off until the user turns it on again. */
  readonly disable: (packageJsonPath: string) => Promise<void>;
  /**
   * For an extension that took a window down: no window loads it until it may try again, is installed anew or
   * gets another version. `because` is what the user reads.
   */
  readonly turnOff: (packageJsonPath: string, because: string) => Promise<void>;
  readonly tryAgain: (packageJsonPath: string) => Promise<void>;
};

export const extensionStoreInjectionToken = getInjectionToken2<() => ExtensionStore>({
  id: "extension-store",
  cardinality: "zero-or-many",
})();
