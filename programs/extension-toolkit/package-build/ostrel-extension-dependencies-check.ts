/*
 * Compares the versions that the local Ostrel serves with the ranges in `package.json`, and either
 * reports that they fit, rewrites those that don't under `--fix`, or ends with an error. Without
 * served versions it checks nothing and the command succeeds.
 */
import { fitsRange, getDeclaredRanges } from "#extensions/kit/contracts.ts";
import { fail, readPackageJson, replaceRanges } from "./package-json.ts";
import { readServedVersions } from "./served-versions.ts";

// Fails a build that Ostrel would refuse to load. With `--fix` it corrects the ranges.

const served = readServedVersions();

if (served) {
  const ranges = getDeclaredRanges(readPackageJson());
  // A served package that the extension doesn't declare has no range to break and is passed over.
  const refused = Object.entries(served).filter(
    ([name, version]) => ranges[name] !== undefined && !fitsRange(version, ranges[name]),
  );

  if (refused.length === 0) {
    console.log("Ostrel serves all that this extension asks it for.");
  } else if (process.argv.includes("--fix")) {
    replaceRanges(new Map(refused.map(([name, version]) => [name, `^${version}`])));
    // `ranges` was read before the file changed, so it still holds the old ones to show.
    const changes = refused.map(([name, version]) => `${name}: ${ranges[name]} is now ^${version}`);
    console.log([...changes, "Run npm install to build with these."].join("\n"));
  } else {
    fail(
      "Ostrel would refuse to load this extension, as it serves other versions:",
      ...refused.map(([name, version]) => `  "${name}" (${ranges[name]}) needs "^${version}"`),
      "Correct them with: npx ostrel-extension-dependencies-check --fix && npm install",
    );
  }
} else {
  console.log("Skipped the check of dependencies: Ostrel has not run on this computer.");
}
