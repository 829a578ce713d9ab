import { boolCoreTag, FAILSAFE_SCHEMA, load, nullCoreTag, Schema } from "js-yaml";
import { prerelease, rcompare, valid } from "semver";
import { isObject } from "#core/utilities/values/defined.ts";

/** The entry of an index for one version of a chart. Nobody has checked it. */
export type ChartEntry = Readonly<Record<string, unknown>>;

/**
 * All versions of a chart. As text they take a tenth of the time to hand over from a worker, and of most charts
 * nobody ever asks for more than the latest.
 */
type VersionsOfChart = { readonly latest: ChartEntry; readonly json: string };

export type ChartsOfRepository = ReadonlyMap<string, VersionsOfChart>;

// Numbers stay as they are written: "1.10" is a version.
const schema = new Schema([...FAILSAFE_SCHEMA.tags, boolCoreTag, nullCoreTag]);

/** As helm, which installs no version that is yet to be released unless it is asked to. */
const compareVersions = (one: string, other: string) =>
  Number(prerelease(one) !== null) - Number(prerelease(other) !== null) || rcompare(one, other);

const toVersions = (entries: unknown, apiVersion: string): VersionsOfChart | undefined => {
  const versions = (Array.isArray(entries) ? entries : [])
    .filter((entry) => valid(entry?.version, { loose: true }))
    .map((entry) => ({ apiVersion, ...entry }) as ChartEntry & { readonly version: string })
    .toSorted((one, other) => compareVersions(one.version, other.version));

  return versions[0] && { latest: versions[0], json: JSON.stringify(versions) };
};

/** Reads the index of a repository. Takes seconds for the largest ones, so it is for workers. */
export const parseIndex = (text: string): ChartsOfRepository => {
  const index = load(text, { schema });

  if (
    !isObject(index) ||
    !("entries" in index && isObject(index.entries)) ||
    !("apiVersion" in index && typeof index.apiVersion === "string")
  ) {
    throw new TypeError("Helm Cache file does not parse correctly");
  }

  const { apiVersion } = index;

  return new Map(
    Object.entries(index.entries).flatMap(([name, entries]) => {
      const versions = toVersions(entries, apiVersion);

      return versions ? [[name, versions] as const] : [];
    }),
  );
};
