/*
 * Asks npm which files it would pack, without packing them, and lets `getReasonNotToPublish` judge
 * them with the manifest, the served packages and the tag. A reason ends the command with an
 * error.
 */
import { execFileSync } from "node:child_process";
import { getReasonNotToPublish } from "#extensions/publishing/publishability.ts";
import { fail, readPackageJson } from "./package-json.ts";
import { readServedVersions } from "./served-versions.ts";

// Refuses to publish what nobody could use

const [packed] = JSON.parse(
  execFileSync("npm", ["pack", "--dry-run", "--json", "--ignore-scripts"], {
    encoding: "utf8",
    shell: process.platform === "win32",
  }),
);
const reason = getReasonNotToPublish({
  packageJson: readPackageJson(),
  files: packed.files.map(({ path }: { readonly path: string }) => path),
  served: Object.keys(readServedVersions() ?? {}),
  tag: process.env.npm_config_tag,
});

if (reason !== undefined) {
  fail(reason);
}
