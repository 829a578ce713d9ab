/*
 * Compares the installed extensions with what the organisation's policy says and returns the steps
 * between the two, as data: nothing is installed or removed here. The extensions pass through a
 * row of sieves: ungoverned, blacklisted, no longer pushed, to be replaced, and the rest, which
 * are held back or restored. What an earlier sieve takes is missing from the later ones, so their
 * order decides which step wins. Steps that have been taken already are left out, so a plan can be
 * made again at any time.
 */
import type { ExtensionPermission } from "#extensions/governance/contracts.ts";
import type { InstalledPublicExtension } from "./installed-extension.ts";

/** Why an organisation holds an extension back, the gravest first. */
export const withholdingCauses = ["extension-not-allowed", "version-not-allowed"] as const;
/**
 * Taken from the list, so that a cause added there is part of the type as well.
 */
export type WithholdingCause = (typeof withholdingCauses)[number];

export type Withholding = {
  /** As the user reads it. */
  readonly because: string;
  /** The main one first. */
  readonly causes: readonly WithholdingCause[];
};

/** The steps that make the installed extensions as the organisation wants them. All hold names. */
export type EnforcementPlan = {
  /**
   * Only where the reason or the causes differ from those that the extension already carries.
   */
  readonly withholds: readonly (readonly [name: string, withholding: Withholding])[];
  /**
   * These carry a reason for being held back, and are now permitted or left alone as ungoverned.
   */
  readonly restores: readonly string[];
  /** The organisation has brought them, and wants them no longer. */
  readonly uninstalls: readonly string[];
  /** As these, but the user had them before, at a version of his own. */
  readonly returns: readonly string[];
  /**
   * Goes before pushing: what is pushed and blacklisted is named here, and not among the
   * replacements.
   */
  readonly blacklisted: readonly string[];
  /** Pushed at other versions. */
  readonly replacements: readonly string[];
  /**
   * Pushed, not installed at any version, and not being installed right now.
   */
  readonly installs: readonly string[];
  /**
   * Pushed, but turned off. What carries a reason for being held back is not turned on.
   */
  readonly enables: readonly string[];
};

export const emptyPlan: EnforcementPlan = {
  withholds: [],
  restores: [],
  uninstalls: [],
  returns: [],
  blacklisted: [],
  replacements: [],
  installs: [],
  enables: [],
};

/**
 * The answers for a name and for one of its versions may differ: `tool` may be permitted, and
 * pushed, while `tool` 1.0.0 is refused.
 */
type Policy = {
  readonly permissionFor: (name: string, version?: string) => ExtensionPermission;
  readonly isBlacklisted: (name: string, version?: string) => boolean;
  readonly honoursUngovernedFlag: boolean;
};

const isPushed = (permission: ExtensionPermission) => permission.permitted && permission.pushed;

/**
 * The version decides whether the extension is held back. The name is asked only for the cause: if
 * `tool` is permitted and 1.0.0 is not, that is "version-not-allowed".
 */
const getWithholding = (
  { name, version }: InstalledPublicExtension,
  { permissionFor }: Policy,
): Withholding | undefined => {
  const ofVersion = permissionFor(name, version);

  return ofVersion.permitted
    ? undefined
    : {
        because: ofVersion.reason,
        causes: [permissionFor(name).permitted ? "version-not-allowed" : "extension-not-allowed"],
      };
};

/**
 * The order of the causes counts, as they are compared as joined text. An extension that is not
 * held back has no reason, and so is never the same.
 */
const isSame = (extension: InstalledPublicExtension, { because, causes }: Withholding) =>
  extension.withheldBecause === because && extension.withheldBy?.join() === causes.join();

export const getEnforcementPlan = ({
  extensions,
  ownNames,
  pushedNames,
  busyNames,
  policy,
}: {
  readonly extensions: readonly InstalledPublicExtension[];
  /** Of what the user had before the organisation pushed another version. */
  readonly ownNames: readonly string[];
  readonly pushedNames: readonly string[];
  /** Of what is being installed. */
  readonly busyNames: readonly string[];
  readonly policy: Policy;
}): EnforcementPlan => {
  const { permissionFor, isBlacklisted } = policy;
  // The flag in the manifest counts only where the policy honours it. Otherwise the extension is
  // governed like the others.
  const isLeftAlone = ({ ungoverned }: InstalledPublicExtension) =>
    policy.honoursUngovernedFlag && ungoverned === true;
  const governed = extensions.filter((extension) => !isLeftAlone(extension));
  const blacklisted = governed.filter(({ name, version }) => isBlacklisted(name, version));
  const others = governed.filter((extension) => !blacklisted.includes(extension));
  // Starts from the names the user had before, not from what is installed. A name that is busy is
  // left out of this plan, and a blacklisted one is removed without anything in return.
  const returns = ownNames.filter(
    (name) =>
      !isPushed(permissionFor(name)) &&
      !busyNames.includes(name) &&
      !blacklisted.some((extension) => extension.name === name),
  );
  // Only what the organisation brought. If the user had it before, it is among `returns` instead,
  // so that it doesn't vanish.
  const uninstalls = others.filter(
    ({ name, pushed }) => pushed && !isPushed(permissionFor(name)) && !ownNames.includes(name),
  );
  // Still has what is to be replaced, so a pushed extension that is turned off, at a refused
  // version, is named both in `replacements` and in `enables`.
  const kept = others.filter((extension) => !uninstalls.includes(extension));
  // The name is pushed, but the installed version is refused. Another version is wanted then, so
  // it must not reach `held` below and be held back as well.
  const replacements = kept.filter(
    ({ name, version }) => isPushed(permissionFor(name)) && !permissionFor(name, version).permitted,
  );
  // Without a withholding, the extension is permitted. It is then restored if it still carries a
  // reason from before.
  const held = kept
    .filter((extension) => !replacements.includes(extension))
    .map((extension) => ({ extension, withholding: getWithholding(extension, policy) }));
  const toName = ({ name }: InstalledPublicExtension) => name;

  return {
    withholds: held.flatMap(({ extension, withholding }) =>
      withholding && !isSame(extension, withholding) ? [[extension.name, withholding]] : [],
    ),
    restores: [
      ...held.filter(({ withholding }) => !withholding).map(({ extension }) => extension),
      ...extensions.filter(isLeftAlone),
    ]
      .filter(({ withheldBecause }) => withheldBecause !== undefined)
      .map(toName),
    uninstalls: uninstalls.map(toName),
    returns,
    blacklisted: blacklisted.map(toName),
    replacements: replacements.map(toName),
    installs: pushedNames.filter(
      (name) =>
        isPushed(permissionFor(name)) &&
        !busyNames.includes(name) &&
        !extensions.some((extension) => extension.name === name),
    ),
    enables: kept
      .filter(
        ({ name, disabled, withheldBecause }) =>
          disabled && withheldBecause === undefined && isPushed(permissionFor(name)),
      )
      .map(toName),
  };
};
