/*
 * Runs readPackage on a real folder in the temporary directory, with one picture that belongs to
 * the package and several references that must not be inlined.
 */
import { mkdir, mkdtemp, rm, symlink, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";
import { readPackage } from "./read-package.ts";
import { createFolderSource } from "./sources.ts";

it("inlines the pictures of a package, and nothing that lies elsewhere", async () => {
  const root = await mkdtemp(join(tmpdir(), "ostrel-package-"));
  onTestFinished(() => rm(root, { recursive: true, force: true }));
  const folder = join(root, "notes");
  await mkdir(join(folder, "docs"), { recursive: true });
  await writeFile(join(root, "secret.png"), "secret");
  // The space and the upper-case ending need both the decoding of %20 and the lower-casing of the
  // ending.
  await writeFile(join(folder, "docs", "shot 1.PNG"), "shot");
  await symlink(join(root, "secret.png"), join(folder, "logo.png"));
  // Through this link up/secret.png has a path inside the folder, while its real path is outside.
  await symlink(root, join(folder, "up"));
  // Valid JSON, but no object, so the manifest is an error while the readme is still read.
  await writeFile(join(folder, "package.json"), "7");
  await writeFile(
    join(folder, "ReadMe.md"),
    [
      "![](docs/shot%201.PNG?raw=true)",
      "![](../secret.png) ![](logo.png) ![](up/secret.png) ![](%E0%A4%A.png) ![](package.json)",
      `<img src="file://${root}/secret.png">`,
    ].join("\n"),
  );

  const { manifest, readme, changelog } = await readPackage(createFolderSource(folder));

  expect(readme?.inlinedImages).toEqual({
    "docs/shot%201.PNG?raw=true": `data:image/png;base64,${btoa("shot")}`,
  });
  expect(manifest).toMatchObject({ error: "It is not a package.json." });
  expect(changelog).toBeUndefined();
});
