import { minVersion, prerelease, validRange } from "semver";
import {
  type ExtensionManifest,
  getDeclaredRanges,
  isOfApplicationAlone,
} from "#extensions/kit/contracts.ts";

/** A range that a version could satisfy. "file:" and its like lead to the developer's own disk. */
const isRange = (range: string) => validRange(range) !== null && minVersion(range) !== null;

/** The tag by which npm offers a version from before a release, such as "beta" for "1.2.0-beta.1". */
export const getPrereleaseTag = (version: string): string | undefined => {
  const parts = prerelease(version);

  return parts ? (parts.find((part) => typeof part === "string") ?? "next") : undefined;
};

/** Says what would keep everybody from using a version, so that it is never on npm. */
export const getReasonNotToPublish = ({
  packageJson,
  files,
  served,
  tag,
}: {
  readonly packageJson: ExtensionManifest;
  /** The paths in the package. */
  readonly files: readonly string[];
  /** The names of the packages that the application serves. */
  readonly served: readonly string[];
  /** That npm publishes under. */
  readonly tag: string | undefined;
}): string | undefined => {
  const main = (packageJson.main ?? "dist/index.js").replace(/^\.\//, "");

  if (!files.includes(main)) {
    return `The published package would lack ${main}, which Ostrel loads. Build the extension, and list the file's folder under "files" in package.json.`;
  }

  const unfit = Object.entries(getDeclaredRanges(packageJson)).filter(
    ([name, range]) => (served.includes(name) || isOfApplicationAlone(name)) && !isRange(range),
  );

  if (unfit.length > 0) {
    return `No Ostrel could load the extension with ${unfit.map(([name, range]) => `"${name}" at "${range}"`).join(", ")}. Run: npx ostrel-extension-dependencies-check --fix`;
  }

  const { publishConfig } = packageJson as { readonly publishConfig?: { readonly tag?: unknown } };

  return getPrereleaseTag(packageJson.version) &&
    (tag === undefined || tag === "latest") &&
    publishConfig?.tag === undefined
    ? `${packageJson.version} would be offered to everybody as the newest version. Publish it with --tag ${getPrereleaseTag(packageJson.version)}.`
    : undefined;
};
