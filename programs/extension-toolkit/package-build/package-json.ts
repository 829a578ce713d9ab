import { readFileSync, writeFileSync } from "node:fs";
import type { ExtensionManifest } from "#extensions/kit/contracts.ts";

export type PackageJson = ExtensionManifest & {
  readonly devDependencies?: Readonly<Record<string, string>>;
};

const path = "package.json";

/** The `package.json` of the extension in whose folder a command runs. */
export const readPackageJson = (): PackageJson => JSON.parse(readFileSync(path, "utf8"));

/** Keeps the rest of the file as its developer has it. */
export const replaceRanges = (ranges: ReadonlyMap<string, string>): void => {
  let text = readFileSync(path, "utf8");

  for (const [name, range] of ranges) {
    text = text.replaceAll(
      new RegExp(`("${name.replaceAll(".", "\\.")}"\\s*:\\s*)"[^"]*"`, "g"),
      (_, before: string) => `${before}${JSON.stringify(range)}`,
    );
  }

  writeFileSync(path, text);
};

/** Ends the command, and with it the build that it is a part of. */
export const fail = (...lines: readonly string[]): never => {
  console.error(lines.join("\n"));
  process.exit(1);
};
