import { isString } from "#core/utilities/values/guards.ts";
import { ungovernedExtensionManifestFlag } from "#extensions/governance/contracts.ts";
import type { StoredExtension } from "#extensions/runtime/stored-extensions/contracts.ts";

/** An extension that was installed from the registry. */
export type InstalledPublicExtension = StoredExtension & {
  readonly name: string;
  readonly version: string;
  readonly description?: string | undefined;
  readonly keywords?: readonly string[] | undefined;
  /** The manifest says that no policy is meant for it. */
  readonly ungoverned?: boolean | undefined;
  /** The organisation has had it installed. */
  readonly pushed: boolean;
  /** The user chose this very version. */
  readonly pinned?: boolean | undefined;
  /** The ids of the causes why the organisation holds it back, the main one first. */
  readonly withheldBy?: readonly string[] | undefined;
  /** The newer one that did not run here. It is not tried again without a question. */
  readonly brokenVersion?: string | undefined;
};

/** The steps of an installation, in their order. */
export type InstallationPhase =
  "resolving" | "downloading" | "installing-dependencies" | "installing";

type Manifest = Readonly<Record<string, unknown>>;

export const keywordsOfManifest = ({ keywords }: Manifest): readonly string[] =>
  Array.isArray(keywords) ? keywords.filter(isString) : [];

export const isUngovernedManifest = (manifest: Manifest): boolean =>
  manifest[ungovernedExtensionManifestFlag] === true;

/** What users are told that an extension can do. */
export const powersOfExtensions =
  "run programs on this computer, read all your files, and use your clusters and your sign-in";
