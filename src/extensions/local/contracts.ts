import type { IComputedValue, ObservableMap } from "mobx";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { Extension, InstallationError } from "#extensions/runtime/contracts.ts";
import type { Persisted } from "#storage/persisted-state/contracts.ts";

// Extensions that were installed from a folder on this computer

export type InstalledExtension = {
  readonly packageJsonPath: string;
  readonly disabled: boolean;
  /** Why a policy holds it back, as the user reads it. */
  readonly withheldBecause?: string;
  /** What it did to a window. While this is set no window loads it, whatever the policy says. */
  readonly turnedOffBecause?: string;
};

/** By the paths of their `package.json`, the same in every window. */
export const installedExtensionsInjectionToken =
  getServiceInjectionToken<Persisted<ObservableMap<string, InstalledExtension>>>(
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

/** For a policy: keeps it from loading until it is restored. */
export const withholdInstalledExtensionInjectionToken = getServiceInjectionToken<
  (packageJsonPath: string, reason: string) => Promise<void>
>("withhold-installed-extension");

export const restoreInstalledExtensionInjectionToken = getServiceInjectionToken<
  (packageJsonPath: string) => Promise<void>
>("restore-installed-extension");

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
