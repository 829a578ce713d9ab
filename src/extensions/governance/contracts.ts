import type { IComputedValue } from "mobx";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";

// Which extensions the user's organisation allows

export type ExtensionPermission =
  | { readonly permitted: true; readonly pushed: boolean }
  | { readonly permitted: false; readonly reason: string };

export type PushedExtensions = {
  readonly names: readonly string[];
  readonly scopes: readonly string[];
  /** The range at which a name is pushed, where it is not any version. */
  readonly versionRanges: Readonly<Record<string, string>>;
};

export type ExtensionGovernance = {
  /** Whether the rest can be relied on. */
  readonly settled: IComputedValue<boolean>;
  readonly permissionFor: (name: string, version?: string) => IComputedValue<ExtensionPermission>;
  readonly isBlacklisted: (name: string, version?: string) => IComputedValue<boolean>;
  /** Mark extensions in the registry. */
  readonly marketplaceKeywords: IComputedValue<readonly string[]>;
  readonly pushed: IComputedValue<PushedExtensions>;
  readonly localExtensionsAllowed: IComputedValue<boolean>;
  readonly publishingAllowed: IComputedValue<boolean>;
  /** Whether extensions that call themselves ungoverned are left alone. */
  readonly honoursUngovernedFlag: IComputedValue<boolean>;
  readonly issuedAt: IComputedValue<Date | undefined>;
  readonly refresh: () => Promise<void>;
};

export const extensionGovernanceInjectionToken =
  getServiceInjectionToken<ExtensionGovernance>("extension-governance");

/** The key of a `package.json` which says, when true, that no policy is meant for the extension. */
export const ungovernedExtensionManifestFlag = "ostrel-ungoverned-extension";

/** Marks packages in the registry as extensions, unless the organisation names other keywords. */
export const ostrelExtensionKeyword = "ostrel-extension";
