/*
 * Checks that a page can write and read files through messages to the main process, with real
 * features in the container and only the desktop substituted. Code for the page is bundled from
 * its own entry point and run in a page that the test desktop opens. Its answer is then compared
 * with what is on disk.
 */
import { mkdtemp, readFile, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { build } from "esbuild";
import { expect, it, onTestFinished } from "vitest";
import { startApplicationInjectionToken } from "#core/application/contracts.ts";
import { applicationInformationFeature } from "#core/application/information/feature.ts";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { messagingFeatureForMain } from "#core/messaging/main/feature.ts";
import { varsMainFeature } from "#core/platform/main/feature.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { substitute } from "#testing/overrides.ts";
import { runInPage, startTestDesktop } from "./start-test-desktop.ts";

/**
 * Nothing is written to disk. The bundle assigns its exports to a variable `files`, which the code
 * passed to `runInPage` relies on.
 */
const bundlePageCode = async () => {
  const { outputFiles } = await build({
    entryPoints: ["test/pages/files.ts"],
    bundle: true,
    format: "iife",
    globalName: "files",
    platform: "browser",
    write: false,
  });

  return outputFiles[0]?.text;
};

it("lets a page that can't wait write and read files", async () => {
  const folder = await mkdtemp(join(tmpdir(), "ostrel-files-"));
  const desktop = await startTestDesktop();
  // The desktop stops first, so nothing uses the folder any more when it is removed.
  onTestFinished(async () => {
    await desktop.stop();
    await rm(folder, { recursive: true });
  });
  const di = createContainer("main");
  di.permitSideEffects();
  registerFeature(
    di,
    varsMainFeature,
    applicationInformationFeature,
    messagingFeatureForMain,
    fsMainFeature,
  );
  substitute(di, desktopInjectionToken, desktop);
  // Starting comes after the substitution and before a page is opened.
  await di.inject(startApplicationInjectionToken)();
  const path = join(folder, "settings");

  // `JSON.stringify` makes the path a valid literal in the code, with quotes and backslashes
  // escaped.
  const answer = runInPage(
    await desktop.openPage(),
    `${await bundlePageCode()}; return files.useFile(main, ${JSON.stringify(path)});`,
  );

  // The answer is awaited before the file is read for `size`, so the page has written it by then.
  // The Buffer's length counts bytes: "Größe" has 5 characters but takes 7 bytes in UTF-8.
  expect(await answer).toMatchObject({
    writing: { isOk: true },
    reading: { isOk: true, value: { text: "Größe" } },
    missing: { isOk: false, error: { code: "ENOENT" } },
    size: (await readFile(path)).length,
  });
});
