import { isString } from "#core/utilities/values/guards.ts";
import { ungovernedExtensionManifestFlag } from "#extensions/governance/contracts.ts";

/** An extension that was installed from the registry. */
export type InstalledPublicExtension = {
  readonly name: string;
  readonly version: string;
  readonly description?: string | undefined;
  readonly keywords?: readonly string[] | undefined;
  /** The manifest says that no policy is meant for it. */
  readonly ungoverned?: boolean | undefined;
  readonly packageJsonPath: string;
  /** The organisation has had it installed. */
  readonly pushed: boolean;
  /** The user chose this very version. */
  readonly pinned?: boolean | undefined;
  readonly disabled?: boolean | undefined;
  /** Why the organisation holds it back, as the user reads it. */
  readonly withheldBecause?: string | undefined;
  /** The ids of the causes, the main one first. */
  readonly withheldBy?: readonly string[] | undefined;
  /** What it did to a window. While this is set no window loads it. */
  readonly turnedOffBecause?: string | undefined;
  /** The newer one that did not run here. It is not tried again without a question. */
  readonly brokenVersion?: string | undefined;
};

/** What is being done to an extension, in this order. */
export type InstallationPhase =
  "resolving" | "downloading" | "installing-dependencies" | "installing";

type Manifest = Readonly<Record<string, unknown>>;

export const keywordsOfManifest = ({ keywords }: Manifest): readonly string[] =>
  Array.isArray(keywords) ? keywords.filter(isString) : [];

export const isUngovernedManifest = (manifest: Manifest): boolean =>
  manifest[ungovernedExtensionManifestFlag] === true;

export const mayRun = ({
  disabled,
  withheldBecause,
  turnedOffBecause,
}: Pick<InstalledPublicExtension, "disabled" | "withheldBecause" | "turnedOffBecause">): boolean =>
  !disabled && !withheldBecause && !turnedOffBecause;
