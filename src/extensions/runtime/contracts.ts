import type { IComputedValue } from "mobx";
import type { Feature } from "#core/container/features/feature.ts";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";

// Extensions run inside each window, as features of its container. An extension is known by the absolute path
// of its `package.json`.

/** What a `package.json` says of an extension. Nobody has checked it. */
export type ExtensionManifest = {
  readonly name: string;
  readonly version: string;
  readonly main?: string;
  readonly dependencies?: Readonly<Record<string, string>>;
  readonly peerDependencies?: Readonly<Record<string, string>>;
  readonly [key: string]: unknown;
};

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

/** Registers features where the caller wants them, and gives back what takes them out again. */
export type RegisterFeatures = (features: readonly Feature[]) => MaybePromise<unknown>;

/** Installs an extension into this window. */
export const installExtensionDirectlyInjectionToken = getServiceInjectionToken<
  (
    packageJsonPath: string,
    registerFeatures: RegisterFeatures,
  ) => Promise<Result<Extension, InstallationError>>
>("install-extension-directly");

/** Takes an extension out of every window. Its files and its place in lists are the caller's. */
export const uninstallExtensionInjectionToken =
  getServiceInjectionToken<
    (extension: { readonly packageJsonPath: string }, extensionName: string) => void
  >("uninstall-extension");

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

/**
 * The id of the error of an extension that took the window down and is not loaded again. Who loads many
 * shows no notification of it: the user is told already.
 */
export const extensionHeldBackAsMisbehavingId = "extension-held-back-as-misbehaving";

/** Whether the application runs in safe mode, where no extension is loaded. */
export const extensionInstallationIsBlockedInjectionToken = getServiceInjectionToken<boolean>(
  "extension-installation-is-blocked",
);

/** Each store of installed extensions brings a flag: whether this window has loaded those that it had. */
export const installedExtensionsAreLoadedInjectionToken = getInjectionToken2<
  () => IComputedValue<boolean>
>({ id: "installed-extensions-are-loaded", cardinality: "zero-or-many" })();
