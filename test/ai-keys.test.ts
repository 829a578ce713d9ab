/*
 * Types an API key into the settings of the running application, then searches the files of its
 * home for it. A desktop session with an unlocked keyring is set up first, and the test is skipped
 * where the programs for that are missing.
 */
import { readdir, readFile } from "node:fs/promises";
import { join } from "node:path";
import { once } from "es-toolkit";
import { expect, it, onTestFinished } from "vitest";
import { hasProgram, startSession } from "#desktop/main/system/desktop-session.fixture.ts";
import { runProgram } from "#desktop/main/system/run-program.ts";
import { openApplication } from "./open-application.ts";

const findFilesWith = async (folder: string, text: string) => {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true });
  const paths = entries
    .filter((entry) => entry.isFile())
    .map(({ parentPath, name }) => join(parentPath, name));
  // Latin1 keeps every byte searchable. A file that vanishes between listing and reading counts as
  // empty instead of failing the test.
  const contents = await Promise.all(paths.map((path) => readFile(path, "latin1").catch(() => "")));

  // The contents are in the order of the paths, so the index joins the two.
  return paths.filter((_, index) => contents[index]?.includes(text));
};

it.skipIf(!["dbus-daemon", "gnome-keyring-daemon"].every(hasProgram))(
  "has keys to AI services in no file and no log",
  async () => {
    const session = await startSession();
    onTestFinished(session.stop);
    const { environment } = session;
    await runProgram("gnome-keyring-daemon", ["--replace", "--unlock", "--components=secrets"], {
      environment,
      input: "password",
    });
    const { DBUS_SESSION_BUS_ADDRESS, XDG_RUNTIME_DIR } = environment;
    const { page, home, close } = await openApplication({
      environment: { DBUS_SESSION_BUS_ADDRESS, XDG_RUNTIME_DIR },
    });
    const closeOnce = once(close);
    onTestFinished(closeOnce);

    await page.getByRole("tab", { name: "Welcome" }).waitFor();
    await page.keyboard.press("Control+,");
    await page.getByRole("button", { name: "Integrations" }).click();
    await page.getByRole("button", { name: "Add Anthropic" }).click();
    await page.getByLabel("Name", { exact: true }).fill("Some provider");
    await page.getByLabel("API key").fill("some-key-to-a-model");
    await page.getByLabel("Model IDs").fill("some-model");
    await page.getByRole("button", { name: "Save" }).click();
    // Opening the provider again proves that the key was kept at all. Without this, finding it in
    // no file would say little.
    await page.getByRole("button", { name: "Edit Some provider" }).click();
    expect(await page.getByLabel("API key").inputValue()).toBe("some-key-to-a-model");

    // What the window has changed is written within moments.
    await page.waitForTimeout(1_000);
    expect(await findFilesWith(home, "some-key-to-a-model")).toEqual([]);
  },
);
