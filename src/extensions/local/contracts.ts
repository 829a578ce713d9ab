import type { IComputedValue, ObservableMap } from "mobx";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { InstalledExtensionStatus } from "#extensions/installed/contracts.ts";
import type { Extension, InstallationError } from "#extensions/runtime/contracts.ts";
import type { StoredExtension } from "#extensions/runtime/stored-extensions/contracts.ts";
import type { Persisted } from "#storage/persisted-state/contracts.ts";

// Extensions that were installed from a folder on this computer

/** The installed extensions by the paths of their `package.json`, the same in every window. */
export const installedExtensionsInjectionToken =
  getServiceInjectionToken<Persisted<ObservableMap<string, StoredExtension>>>(
    "installed-extensions",
  );

type Install = (packageJsonPath: string) => Promise<Result<Extension, InstallationError>>;

/** Installs into every window, and answers for this one. The user is told how it went. */
export const installExtensionInjectionToken =
  getServiceInjectionToken<Install>("install-extension");

/** The same without a word, for who tells the user himself. */
export const installExtensionSilentlyInjectionToken = getServiceInjectionToken<Install>(
  "install-extension-silently",
);

/** Takes it out of the list and of every window. Its files stay. */
export const uninstallInstalledExtensionInjectionToken = getServiceInjectionToken<
  (packageJsonPath: string, name: string) => Promise<void>
>("uninstall-installed-extension");

export const toggleInstalledExtensionDisabledInjectionToken = getServiceInjectionToken<
  (packageJsonPath: string, disabled: boolean) => Promise<void>
>("toggle-installed-extension-disabled");

/** Keeps an extension from loading until it is restored, as a policy demands. */
export const withholdInstalledExtensionInjectionToken = getServiceInjectionToken<
  (packageJsonPath: string, reason: string) => Promise<void>
>("withhold-installed-extension");

export const restoreInstalledExtensionInjectionToken = getServiceInjectionToken<
  (packageJsonPath: string) => Promise<void>
>("restore-installed-extension");

/** An extension of the list, with what its `package.json` says. */
export type LocalExtension = {
  /** The name, or one made from the path where that can't be read. */
  readonly id: string;
  readonly packageJsonPath: string;
  readonly version?: string | undefined;
  readonly description?: string | undefined;
  readonly author?: string | undefined;
  readonly authorEmail?: string | undefined;
  readonly repositoryUrl?: string | undefined;
  readonly license?: string | undefined;
  readonly status: InstalledExtensionStatus;
  readonly errorMessage?: string | undefined;
  readonly withheldBecause?: string | undefined;
  /** Unless a policy holds it back. What took a window down may try again. */
  readonly mayBeTurnedOn: boolean;
  /** No policy is meant for it. */
  readonly ungoverned: boolean;
  readonly uninstall: () => Promise<void>;
  readonly setDisabled: (disabled: boolean) => Promise<void>;
};

export const localExtensionListingInjectionToken = getServiceInjectionToken<{
  readonly value: IComputedValue<readonly LocalExtension[]>;
  readonly pending: IComputedValue<boolean>;
  readonly invalidate: () => void;
}>("local-extension-listing");

/** Holds the extensions that are made or cloned here: `~/.k8sostrel/extensions`. */
export const localExtensionsDirectoryInjectionToken = getServiceInjectionToken<string>(
  "local-extensions-directory",
);

/** Asks before a local extension takes the place of another of its name. Answers whether the user goes on. */
export const confirmTurningOnLocalExtensionInjectionToken = getServiceInjectionToken<
  (extension: {
    readonly name: string;
    /** Unless it is yet to be made. */
    readonly packageJsonPath?: string;
    readonly uiOrigin: string;
    readonly going: "installed" | "enabled";
  }) => Promise<boolean>
>("confirm-turning-on-local-extension");

export const openLocalExtensionDetailsInjectionToken = getServiceInjectionToken<
  (packageJsonPath: string) => Promise<void>
>("open-local-extension-details");

// What makers of extensions do with them, where there is somebody to do it

export const openExtensionForDevelopmentInjectionToken = getInjectionToken2<
  () => (extension: {
    readonly extensionDir: string;
    readonly extensionId: string;
    readonly uiOrigin: string;
    /** The user has not asked for it. */
    readonly automatic?: boolean;
  }) => Promise<unknown>
>({ id: "open-extension-for-development", cardinality: "zero-or-one" })();

export const publishLocalExtensionInjectionToken = getInjectionToken2<
  () => (extension: {
    readonly packageJsonPath: string;
    readonly extensionName: string;
    readonly uiOrigin: string;
  }) => Promise<unknown>
>({ id: "publish-local-extension", cardinality: "zero-or-one" })();

/** Why a version can't be published, such as that it is on npm already. */
export const publishingBlockedForInjectionToken = getInjectionToken2<
  () => (name: string, version: string) => Promise<string | undefined>
>({ id: "publishing-blocked-for", cardinality: "zero-or-one" })();

/** Whether a repository can be cloned. Nothing as long as that is not known. */
export type CloneAvailability =
  | { readonly available: true }
  | { readonly available: false; readonly because: "forbidden"; readonly reason: string }
  | { readonly available: false; readonly because: "git-missing" };

export type CloneOutcome =
  | { readonly outcome: "cloned" | "already-cloned"; readonly directoryPath: string }
  | { readonly outcome: "failed"; readonly reason: string }
  | { readonly outcome: "cancelled" };

export const localExtensionCloningInjectionToken = getInjectionToken2<
  () => {
    readonly availabilityFor: (name: string) => IComputedValue<CloneAvailability | undefined>;
    readonly clone: (request: {
      readonly name: string;
      readonly repositoryUrl: string;
      readonly uiOrigin: string;
    }) => Promise<CloneOutcome>;
  }
>({ id: "local-extension-cloning", cardinality: "zero-or-one" })();

/** Opens the dialog that makes a new extension. */
export const openScaffoldExtensionDialogInjectionToken = getInjectionToken2<
  () => (uiOrigin: string) => Promise<unknown>
>({ id: "open-scaffold-extension-dialog", cardinality: "zero-or-one" })();
