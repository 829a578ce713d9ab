/*
 * Decides which version of an extension to install, and what to offer for one that is installed. A
 * version fits if the host packages that are served here satisfy the ranges it declares.
 * `chooseFittingVersion` picks from the registry document, `availabilityOfInstalledVersion`
 * compares that pick with the installed version, and `narrowAvailability` then drops what doesn't
 * suit an extension that is pushed or held back. Nothing is fetched or kept here, and refusals
 * come back as values with a reason.
 */
import { compareBuild, gt, lte, prerelease, valid } from "semver";
import { fitsRange, getDeclaredRanges } from "#extensions/kit/contracts.ts";
import type { RegistryDocument, RegistryVersion } from "#extensions/registry/contracts.ts";

/** The versions that this build serves to extensions: one for each host package. */
export type ServedVersions = ReadonlyMap<string, string>;

type Permits = (version: string) => boolean;

/** Reasons complete "…, but " and "…: ", and have no full stop. */
type FittingVersion =
  | {
      readonly found: true;
      readonly version: string;
      /** Why it does not run here. */
      readonly unsatisfied?: string | undefined;
      /** Why it is not the latest. */
      readonly skippedLatest?: string | undefined;
    }
  | { readonly found: false; readonly reason: string };

/** The first thing that a version asks of the application and this one doesn't have. */
export const getUnmetRequirement = (
  version: Pick<RegistryVersion, "dependencies" | "peerDependencies">,
  served: ServedVersions,
): string | undefined => {
  // With 2.1.0 served and ^3.0.0 declared, this holds the name, the range and 2.1.0. It is
  // `undefined` when nothing is unmet.
  const [unmet] = Object.entries(getDeclaredRanges(version as object)).flatMap(([name, range]) => {
    const has = served.get(name);

    // What is not served is an ordinary dependency, and says nothing about whether the version
    // fits.
    return has !== undefined && !fitsRange(has, range) ? [{ name, range, has }] : [];
  });

  return unmet && `it needs ${unmet.name} ${unmet.range}, and this Ostrel has ${unmet.has}`;
};

/**
 * Without `isPermitted`, every version is permitted.
 */
type Choice = {
  readonly packument: RegistryDocument;
  readonly hostServedVersions: ServedVersions;
  readonly isPermitted?: Permits | undefined;
  /** Rather takes a version that does not run here than none. */
  readonly unfitAsLastResort?: boolean;
};

/** The latest and those before it, the newest first, but what is deprecated last. Betas are for who asks for them. */
const getCandidates = ({ versions, latest }: RegistryDocument): readonly RegistryVersion[] => {
  // `valid` has to come first, as `lte` throws on text that is no version. If the registry names
  // no latest, there is no upper bound.
  const candidates = Object.values(versions)
    .filter(
      ({ version }) =>
        valid(version) && !prerelease(version) && (latest === undefined || lte(version, latest)),
    )
    .sort((one, other) => compareBuild(other.version, one.version));

  // Both parts stay sorted, so 1.0.0 comes before a deprecated 1.1.0, which is taken only if
  // nothing before it will do.
  return [
    ...candidates.filter(({ deprecated }) => deprecated === undefined),
    ...candidates.filter(({ deprecated }) => deprecated !== undefined),
  ];
};

/**
 * Takes the first candidate that is both permitted and fitting. With 1.0.0, 1.9.0 and a 2.0.0 that
 * needs too much, that is 1.9.0, and `skippedLatest` says what 2.0.0 needs.
 */
export const chooseFittingVersion = ({
  packument,
  hostServedVersions,
  isPermitted = () => true,
  unfitAsLastResort = false,
}: Choice): FittingVersion => {
  const candidates = getCandidates(packument);
  const permitted = candidates.filter(({ version }) => isPermitted(version));
  const getUnmet = (version: RegistryVersion) => getUnmetRequirement(version, hostServedVersions);
  // The best permitted one, whether it fits or not. It serves as the last resort, and gives the
  // reason when nothing fits.
  const [first] = permitted;
  const fitting = permitted.find((version) => !getUnmet(version));
  // Looked up among all versions, as the latest may be a preview and so no candidate.
  const latest = packument.versions[packument.latest ?? ""];

  // The reasons for passing over the latest are tried in turn: unmet needs, then the organisation.
  // If neither applies, it can only have been left out or put last as a preview or as deprecated.
  if (fitting) {
    return {
      found: true,
      version: fitting.version,
      skippedLatest:
        latest && latest.version !== fitting.version
          ? (getUnmet(latest) ??
            (isPermitted(latest.version)
              ? "that is a preview, or deprecated"
              : "your organization does not allow that"))
          : undefined,
    };
  }

  // Nothing is permitted. Either there were candidates and all were refused, or there were none to
  // begin with.
  if (!first) {
    return {
      found: false,
      reason:
        candidates.length > 0
          ? "your organization allows none of its versions"
          : "it has no finished version. Its previews can be chosen among its versions",
    };
  }

  // Nothing permitted fits, so `first` has an unmet need as well, and the fallback is only there
  // for the type.
  const unsatisfied = getUnmet(first) ?? "";

  return unfitAsLastResort
    ? { found: true, version: first.version, unsatisfied }
    : { found: false, reason: unsatisfied };
};

/**
 * For a version that the user names. The candidates play no part, so previews, deprecated versions
 * and those above the latest pass if they fit. Permission is not asked about here.
 */
export const checkExplicitVersion = ({
  packument,
  hostServedVersions,
  version,
}: Pick<Choice, "packument" | "hostServedVersions"> & {
  readonly version: string;
}): FittingVersion => {
  // The version may be any text, and `hasOwn` keeps names that objects inherit from passing as
  // versions.
  const entry = Object.hasOwn(packument.versions, version) && packument.versions[version];

  if (!entry) {
    return { found: false, reason: `it has no version ${version}` };
  }

  const reason = getUnmetRequirement(entry, hostServedVersions);

  return reason === undefined ? { found: true, version } : { found: false, reason };
};

export type Availability =
  | {
      readonly kind: "update";
      readonly version: string;
      readonly because: "to-permit" | "newer" | "to-fit";
    }
  | {
      readonly kind: "not-permitted" | "needs-newer-ostrel";
      readonly version: string;
      readonly reason: string;
    };

/**
 * `gt` throws on text that is no version, so such text is simply not newer.
 */
const isNewer = (one: string, other: string) =>
  valid(one) !== null && valid(other) !== null && gt(one, other);

export const notAllowed = "Your organization does not allow it.";

/** The next step for an installed version. Nothing when it is the one to keep. */
export const availabilityOfInstalledVersion = ({
  whyNotPermitted = () => notAllowed,
  installedVersion,
  ...choice
}: Choice & {
  readonly installedVersion: string;
  readonly whyNotPermitted?: ((version: string) => string) | undefined;
}): Availability | undefined => {
  const { packument, hostServedVersions, isPermitted = () => true } = choice;
  const candidate = chooseFittingVersion(choice);
  const installed = packument.versions[installedVersion];
  // An installed version that the registry no longer lists counts as fitting, as its needs are
  // unknown. This alone is no reason to change it.
  const fits = !installed || !getUnmetRequirement(installed, hostServedVersions);

  // The order of the three reasons matters. A step from a refused 1.0.0 to 1.1.0 is also newer,
  // but has to be called "to-permit", since `narrowAvailability` lets only that through while the
  // extension is held back.
  if (candidate.found && candidate.version !== installedVersion) {
    const { version } = candidate;

    if (!isPermitted(installedVersion)) {
      return { kind: "update", version, because: "to-permit" };
    }

    if (isNewer(version, installedVersion)) {
      return { kind: "update", version, because: "newer" };
    }

    // The candidate is older here: 2.0.0 is installed and needs too much, so 1.0.0 is offered. If
    // the installed version is permitted and fits, it is not exchanged for an older one.
    if (!fits) {
      return { kind: "update", version, because: "to-fit" };
    }
  }

  // No step is offered, so what remains is to say why a newer latest is out of reach.
  const latest = packument.versions[packument.latest ?? ""];

  if (!latest || !isNewer(latest.version, installedVersion)) {
    return undefined;
  }

  const { version } = latest;

  // Asked before the needs, so a latest that is both refused and unfit is reported as refused.
  if (!isPermitted(version)) {
    return { kind: "not-permitted", version, reason: whyNotPermitted(version) };
  }

  const reason = getUnmetRequirement(latest, hostServedVersions);

  // Without a reason the latest would run here, but was not chosen, for instance as a preview.
  // Nothing is said of that.
  return reason === undefined ? undefined : { kind: "needs-newer-ostrel", version, reason };
};

/** An organisation changes what it pushes by itself, and what it holds back may only become what it allows. */
export const narrowAvailability = (
  availability: Availability | undefined,
  { pushed, isWithheld }: { readonly pushed: boolean; readonly isWithheld: boolean },
): Availability | undefined => {
  const isToPermit = availability?.kind === "update" && availability.because === "to-permit";

  if (isWithheld) {
    return isToPermit ? availability : undefined;
  }

  // For a pushed extension only the step "to-permit" is dropped. Newer versions and the other news
  // pass.
  return pushed && isToPermit ? undefined : availability;
};

/** An update that the organisation does not allow, as views show it. */
export const toWithheldUpdate = (availability: Availability | undefined) =>
  availability?.kind === "not-permitted"
    ? {
        title: `Version ${availability.version} is out`,
        reason: availability.reason,
        version: availability.version,
      }
    : undefined;
