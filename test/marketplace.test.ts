/*
 * Runs the marketplace from end to end against a local registry: installing, updating, turning off
 * and uninstalling extensions, and what happens when a download, a package or the stored list is
 * damaged. Each test gets a new home folder, and opening the application again with that home is
 * what a restart means here. Whether an extension runs is mostly read from the text it puts into
 * the window, and what is installed from the version folders on the disk. The registry's state can
 * be changed in the middle of a test to hold up, alter or refuse its answers.
 */
import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { once } from "es-toolkit";
import type { Page } from "playwright-core";
import { beforeEach, expect, it, onTestFinished } from "vitest";
import { openApplication } from "./open-application.ts";
import { visitIdentityServer } from "./platform/browser.ts";
import { startPlatform } from "./platform/start-platform.ts";
import { getExtension, getStatusBarCode } from "./registry/extensions.ts";
import { startRegistry } from "./registry/start-registry.ts";

let home: string;

// The folder belongs to one test, but is shared by all starts of the application within it.
// Removing it is tried again up to five times, as a process that is just ending may still hold
// files there.
beforeEach(async () => {
  home = await mkdtemp(join(tmpdir(), "ostrel-home-"));
  onTestFinished(() => rm(home, { recursive: true, force: true, maxRetries: 5 }));
});

/**
 * Tests that restart close the application themselves, and the hook closes it again at the end.
 * Through once, the second call only gets the promise of the first.
 */
const open = async (environment: NodeJS.ProcessEnv, ...parameters: readonly string[]) => {
  const application = await openApplication({ home, environment, parameters });
  const close = once(application.close);
  onTestFinished(close);

  return { ...application, close };
};

/**
 * The intersection with object takes undefined out of the optional parameter's type, so that it
 * can serve as the type of rest parameters.
 */
const openRegistry = async (...extensions: Parameters<typeof startRegistry>[0] & object) => {
  const registry = await startRegistry(extensions);
  onTestFinished(registry.stop);

  return registry;
};

/** The versions that lie on the disk, as "name/version". */
const listVersions = async () => {
  const root = join(home, "user-data", "public-extensions");
  // Before the first installation the folder may not exist, which counts as no versions.
  const names = await readdir(root).catch(() => []);
  const versions = await Promise.all(
    names.map(async (name) =>
      (await readdir(join(root, name))).map((version) => `${name}/${version}`),
    ),
  );

  return versions.flat();
};

const showMarketplace = async (page: Page) => {
  // Asked without waiting. The parent is clicked only while its child is hidden, because a click
  // on an open branch could fold it.
  const isOpen = await page.getByRole("treeitem", { name: "Browse Marketplace" }).isVisible();

  if (!isOpen) {
    await page.getByRole("treeitem", { name: "Extensions" }).click();
  }

  await page.getByRole("treeitem", { name: "Browse Marketplace" }).click();
};

const getCard = (page: Page, name: string) =>
  page.locator(".Marketplace").getByRole("group", { name, exact: true });

/**
 * The details of an extension are a dialog too and may contain the same text, so the last match is
 * taken: the question that was opened on top.
 */
const confirm = (page: Page, title: string, label: string) =>
  page
    .getByRole("dialog")
    .filter({ hasText: title })
    .last()
    .getByRole("button", { name: label, exact: true })
    .click();

/**
 * Returns once the question is answered, not once the extension runs; callers wait for the sign of
 * success or failure that they expect.
 */
const install = async (page: Page, name: string) => {
  await getCard(page, name).getByRole("button", { name: "Install" }).click();
  await confirm(page, `Install ${name}?`, "Install");
};

it("brings an extension, keeps it over restarts, updates it by itself and takes it away again", async () => {
  const registry = await openRegistry(getExtension("notes"), getExtension("other"));
  const first = await open(registry.environment);
  await showMarketplace(first.page);
  await first.page.getByRole("textbox", { name: "Search extensions" }).fill("notes");
  await getCard(first.page, "other").waitFor({ state: "detached" });
  await install(first.page, "notes");
  await first.page.getByText("notes is installed and running.").waitFor();
  await first.page.getByText("notes 1.0.0", { exact: true }).waitFor();
  // The other extension was on offer as well, but only what was asked for may lie on the disk.
  expect(await listVersions()).toEqual(["notes/1.0.0"]);
  await first.close();

  // What was cut off in the middle has left this behind.
  await mkdir(join(home, "user-data/public-extensions/notes/0.9.0"), { recursive: true });
  // Published while the application is closed, so the next start has to find the update without a
  // click.
  await registry.publish(getExtension("notes", { version: "1.1.0" }));
  const { page } = await open(registry.environment);
  await page.getByText("notes was updated from 1.0.0 to 1.1.0.").waitFor();
  await page.getByText("notes 1.1.0", { exact: true }).waitFor();
  expect(await page.getByText("notes 1.0.0", { exact: true }).count()).toBe(0);
  // Polled, since tidying up may end after the notice appears. Both 1.0.0 and the leftover 0.9.0
  // have to go.
  await expect.poll(listVersions).toEqual(["notes/1.1.0"]);

  // The marketplace is there again, too.
  await getCard(page, "notes").getByRole("switch").click();
  await page.getByText("notes 1.1.0", { exact: true }).waitFor({ state: "detached" });
  await getCard(page, "notes").getByRole("switch").click();
  await page.getByText("notes 1.1.0", { exact: true }).waitFor();
  await getCard(page, "notes").getByRole("button", { name: "Uninstall" }).click();
  await confirm(page, "Uninstall notes?", "Uninstall");
  await page.getByText("notes was uninstalled.").waitFor();
  await page.getByText("notes 1.1.0", { exact: true }).waitFor({ state: "detached" });
  await expect.poll(listVersions).toEqual([]);
});

it("asks for no other version than the one that gets installed when the latest needs a newer Ostrel", async () => {
  // No application of today satisfies this range, so version 2.0.0 can't be chosen although it is
  // the latest, and 1.0.0 has to be installed.
  const dependencies = { "@k8sostrel/feature-core": "^99.0.0" };
  const registry = await openRegistry(
    getExtension("notes"),
    getExtension("notes", { version: "2.0.0", manifest: { dependencies } }),
  );
  const { page } = await open(registry.environment);
  await showMarketplace(page);
  await getCard(page, "notes").getByRole("button", { name: "Install" }).click();
  const question = page.getByRole("dialog").filter({ hasText: "Install notes?" });
  // The question must be complete before it is answered: it names who published the extension, and
  // has to do so for the version that will be installed.
  await question.getByText("notes was published to npm by anna.").waitFor();
  await question.getByRole("button", { name: "Install", exact: true }).click();
  await page.getByText("notes 1.0.0", { exact: true }).waitFor();
});

it("opens nothing when Enter is pressed once more than an installation needs", async () => {
  const registry = await openRegistry(getExtension("notes"));
  const { page } = await open(registry.environment);
  await showMarketplace(page);
  await getCard(page, "notes").getByRole("button", { name: "Install" }).click();
  const dialog = page.getByRole("dialog");
  await dialog.getByRole("button", { name: "Install", exact: true }).focus();
  const { promise: isPressedAgain, resolve: goOn } = Promise.withResolvers<void>();
  // Holds up the package itself until the second Enter is pressed. For other paths the expression
  // is false, and awaiting that delays nothing, so the marketplace goes on working.
  registry.state.spoil = async (path, body) => {
    await (path.endsWith(".tgz") && isPressedAgain);

    return body;
  };
  // Pressed on the focused button instead of clicked, because the question is where the focus goes
  // once the dialog has closed. If it went back to the card or its button, the next Enter would
  // open a dialog.
  await page.keyboard.press("Enter");
  await getCard(page, "notes").getByText("Installing").waitFor();
  // Until then the focus may still go elsewhere.
  await page.waitForTimeout(100);
  await page.keyboard.press("Enter");
  goOn();

  await page.getByText("notes is installed and running.").waitFor();
  // Checked after the installation has ended, so a dialog opened by the second Enter would have
  // had time to appear.
  expect(await dialog.count()).toBe(0);
});

it("updates an extension as soon as its details show that there is a newer version", async () => {
  const registry = await openRegistry(getExtension("notes"));
  const { page } = await open(registry.environment);
  await showMarketplace(page);
  await install(page, "notes");
  await page.getByText("notes is installed and running.").waitFor();
  // The marketplace has already loaded its list by now, and nobody presses "Check for updates";
  // opening the details is what has to bring the new version to light.
  await registry.publish(getExtension("notes", { version: "1.1.0" }));

  await getCard(page, "notes").click({ position: { x: 20, y: 20 } });
  await page.getByText("notes was updated from 1.0.0 to 1.1.0.").waitFor();
  await page.getByRole("dialog").getByText("1.1.0", { exact: true }).waitFor();
});

/** Says again and again which version runs in the window. */
const getBeat = (version: string) => ({
  "dist/index.js": `
    setInterval(() => { document.body.dataset.beat = "${version} " + performance.now(); }, 20);
    exports.feature = require("@k8sostrel/feature-core").getFeature({ id: "beat", register: () => {} });`,
});

/** The version that runs in a window, if one does. */
const getRunning = async (page: Page) => {
  // The attribute stays on the body after its writer has stopped, so one reading proves nothing. A
  // running extension writes every 20 ms, about ten times within the 200 ms between the two
  // readings, each time with another clock value. "1.0.0 5321.7" followed by "1.0.0 5521.9" gives
  // "1.0.0"; two equal readings give undefined, as does a body that never had the attribute.
  const read = () => page.evaluate(() => document.body.dataset.beat);
  const before = await read();
  await page.waitForTimeout(200);
  const after = await read();

  return after === before ? undefined : after?.split(" ")[0];
};

it("is in every window at once, and opens by a link", async () => {
  const registry = await openRegistry(getExtension("beat", { files: getBeat("1.0.0") }));
  // The link is handed over on the command line, and the details it opens are used without going
  // through the marketplace.
  const { page } = await open(registry.environment, "ostrel://app/open/extension?name=beat");
  const details = page.getByRole("dialog").filter({ hasText: "beat" });
  await details.getByRole("button", { name: "Install", exact: true }).click();
  await confirm(page, "Install beat?", "Install");
  await expect.poll(() => getRunning(page)).toBe("1.0.0");
  await page.keyboard.press("Escape");

  await page.getByRole("tab", { name: "Welcome" }).click({ button: "right" });
  await page.getByRole("menuitem", { name: "Open in new window" }).click();
  // Looked up anew at each poll, since the second window takes a moment to join the context.
  const getOther = () =>
    page
      .context()
      .pages()
      .find((other) => other !== page);
  await expect.poll(getOther).toBeDefined();
  const other = getOther() as Page;
  await expect.poll(() => getRunning(other)).toBe("1.0.0");

  // The check is started in one window, but the new version has to replace the old one in both.
  await registry.publish(getExtension("beat", { version: "2.0.0", files: getBeat("2.0.0") }));
  await page.getByRole("button", { name: "Check for updates" }).click();
  await expect.poll(() => getRunning(page)).toBe("2.0.0");
  await expect.poll(() => getRunning(other)).toBe("2.0.0");

  await page.getByRole("treeitem", { name: "Extensions" }).click();
  await page.getByRole("treeitem", { name: "Installed" }).click();
  // The button with the actions is reached by hovering over the entry first.
  await page.getByRole("treeitem", { name: "beat" }).hover();
  await page.getByRole("button", { name: "Actions of beat" }).click();
  await page.getByRole("menuitem", { name: "Turn off" }).click();
  await expect.poll(() => getRunning(page)).toBeUndefined();
  await expect.poll(() => getRunning(other)).toBeUndefined();
});

it("goes on with the old version when the new one does not run, or is cut off on its way", async () => {
  const registry = await openRegistry(getExtension("notes"));
  const first = await open(registry.environment);
  await showMarketplace(first.page);
  await install(first.page, "notes");
  await first.page.getByText("notes 1.0.0", { exact: true }).waitFor();
  // The script calls a function that the package does not define, so it throws as soon as it is
  // loaded, after the download itself has succeeded.
  await registry.publish(
    getExtension("notes", { version: "1.9.0", files: { "dist/index.js": "fail();" } }),
  );
  await first.page.getByRole("button", { name: "Check for updates" }).click();
  await first.page.getByText("notes 1.9.0 does not run, so 1.0.0 is back").waitFor();
  await first.page.getByText("notes 1.0.0", { exact: true }).waitFor();
  // The version that failed must not stay on the disk, where a later start could find it.
  await expect.poll(listVersions).toEqual(["notes/1.0.0"]);

  await registry.publish(getExtension("notes", { version: "2.0.0" }));
  // Resolves when the package of 2.0.0 is asked for, so that the kill comes while the download is
  // surely under way. Requests for anything else get their normal answer.
  const isAsked = new Promise<void>((resolve) => {
    registry.state.spoil = (path, body) => {
      if (!path.endsWith("2.0.0.tgz")) {
        return body;
      }

      resolve();

      // Never settles, so the download can neither finish nor fail before the application is
      // killed.
      return new Promise(() => {});
    };
  });
  await first.page.getByRole("button", { name: "Uninstall notes" }).waitFor();
  await first.page.getByRole("button", { name: "Update", exact: true }).click();
  await confirm(first.page, "Update notes?", "Update");
  await isAsked;
  // SIGKILL can't be handled, so the application gets no chance to tidy up or to store anything.
  // What the next start finds is what was on the disk at that moment.
  first.application.kill("SIGKILL");
  await first.close();

  // With the registry down, 1.0.0 can't be downloaded again and has to run from the disk.
  registry.state.isDown = true;
  const { page } = await open(registry.environment);
  await page.getByText("notes 1.0.0", { exact: true }).waitFor();
  await expect.poll(listVersions).toEqual(["notes/1.0.0"]);
});

it("keeps the extensions whose list can't be read any more, but runs none", async () => {
  const registry = await openRegistry(getExtension("notes"));
  const first = await open(registry.environment);
  await showMarketplace(first.page);
  await install(first.page, "notes");
  await first.page.getByText("notes 1.0.0", { exact: true }).waitFor();
  await first.close();
  const folder = join(home, "user-data/persisted-state");

  // The names of the stored files are not known here, so the right one is found by the key within
  // its text. Cutting off the last 20 characters leaves JSON without its end, which can't be
  // parsed.
  for (const name of await readdir(folder)) {
    const text = await readFile(join(folder, name), "utf8");

    if (text.includes('"installed-extensions","public"')) {
      await writeFile(join(folder, name), text.slice(0, -20));
    }
  }

  // Two starts, because the first may store a new list in place of the damaged one, and the second
  // must not take that for a reason to delete the folders or run what is in them.
  for (const _start of ["with the damaged list", "once more"]) {
    const { page, close } = await open(registry.environment);
    // Waiting for the switch shows that the extensions have been dealt with; a count of 0 right
    // after the start would prove nothing.
    await getCard(page, "notes").getByRole("switch", { checked: false }).waitFor();
    expect(await page.getByText("notes 1.0.0", { exact: true }).count()).toBe(0);
    expect(await listVersions()).toEqual(["notes/1.0.0"]);
    await close();
  }
});

it("installs what an extension needs, but for what the application serves, and runs no scripts", async () => {
  // A chain: needy depends on helper, and helper on deeper, which needy does not name itself. The
  // install script of helper would leave a file in the home if it were run.
  const registry = await openRegistry(
    getExtension("deeper", { files: { "dist/index.js": 'exports.text = "from the depth";' } }),
    getExtension("helper", {
      manifest: {
        dependencies: { "@k8sostrel/feature-core": "*", deeper: "*" },
        scripts: { install: `touch ${join(home, "was-here")}` },
      },
      files: { "dist/index.js": 'exports.text = require("deeper").text;' },
    }),
    getExtension("needy", {
      manifest: { dependencies: { "@k8sostrel/feature-core": "*", helper: "^1.0.0" } },
    }),
  );
  const { page } = await open(registry.environment);
  await showMarketplace(page);
  await install(page, "needy");
  await page.getByText("needy 1.0.0", { exact: true }).waitFor();

  const folder = join(home, "user-data/public-extensions/needy/1.0.0");
  expect(await readdir(join(folder, "node_modules"))).toEqual(
    expect.arrayContaining(["deeper", "helper"]),
  );
  // The application serves this package itself, so a second copy is not put on the disk. The
  // manifest keeps naming it, as the next check shows.
  expect(await readdir(join(folder, "node_modules"))).not.toContain("@k8sostrel");
  expect(JSON.parse(await readFile(join(folder, "package.json"), "utf8"))).toHaveProperty(
    ["dependencies", "@k8sostrel/feature-core"],
    "*",
  );
  expect(await readdir(home)).not.toContain("was-here");
});

it("installs nothing that fills the disk, but for what is for other systems", async () => {
  // 160 MB, so that one file fits under the limit of 300 MB and two don't. Each stretch of 500
  // bytes starts with its own position, 320,000 different numbers in all, which keeps the content
  // from being one plain repetition.
  const large = Buffer.alloc(160_000_000, "much of the same, with a number: ");

  for (let place = 0; place < large.length; place += 500) {
    large.writeUInt32LE(place, place);
  }

  // Three ways to reach 320 MB: bomb has two files itself, needy has one and gets another from
  // helper, and portable has one and names for-aix as optional. As for-aix is for another system
  // it is left out, so portable takes 160 MB and may be installed.
  const registry = await openRegistry(
    getExtension("bomb", { files: { "data.bin": large, "more.bin": large } }),
    getExtension("helper", { manifest: { dependencies: {} }, files: { "data.bin": large } }),
    getExtension("for-aix", {
      manifest: { dependencies: {}, os: ["aix"] },
      files: { "data.bin": large },
    }),
    getExtension("portable", {
      manifest: { optionalDependencies: { "for-aix": "*" } },
      files: { "data.bin": large },
    }),
    getExtension("needy", {
      manifest: { dependencies: { helper: "*" } },
      files: { "data.bin": large },
    }),
  );
  const { page } = await open(registry.environment);
  await showMarketplace(page);

  for (const name of ["bomb", "needy"]) {
    await install(page, name);
    await page
      .getByText(`${name}@1.0.0: it takes more than 300 MB on the disk, with all that it needs`)
      .waitFor();
  }

  await install(page, "portable");
  await page.getByText("portable 1.0.0", { exact: true }).waitFor();
  // Neither refused extension may leave a folder behind.
  expect(await listVersions()).toEqual(["portable/1.0.0"]);
});

it("takes nothing that was changed on the way, and shows of strangers' texts what is harmless", async () => {
  // Lies outside any package. The readme tries to get at it by a path that climbs out and by a
  // link inside the package.
  await writeFile(join(home, "secret.svg"), '<svg xmlns="http://www.w3.org/2000/svg"/>');
  // Each paragraph tries something else: a handler, a script, a frame, a form, a script as a
  // link's target, files outside the package, and a style that would cover the window. The name
  // "%E0%A4%A.png" is not valid percent-encoding, so decoding it throws, and that must not keep
  // the rest from showing.
  const registry = await openRegistry(
    getExtension("wild", {
      readme: [
        "# Wild",
        "<img alt='inlined' src='assets/icon.svg' onload='window.ran = 1'>",
        "<script>window.ran = 2</script><iframe src='https://evil.test'></iframe>",
        "<form action='https://evil.test'><input name='password'></form>",
        "[run](javascript:window.ran=3) [site](https://site.test)",
        "![secret](../../../../secret.svg) ![link](assets/linked.svg) ![broken](%E0%A4%A.png)",
        "<p style='position:fixed;inset:0'>text</p>",
      ].join("\n\n"),
      files: { "assets/linked.svg": { linkTo: join(home, "secret.svg") } },
    }),
  );
  const { page } = await open(registry.environment);
  await showMarketplace(page);
  await getCard(page, "wild").getByText("wild", { exact: true }).click();
  const readme = page.getByRole("dialog").locator(".Markdown");
  await readme.getByRole("img", { name: "inlined" }).waitFor();
  expect(
    await readme.locator("script, iframe, form, input:not([disabled]), p[style], [onload]").count(),
  ).toBe(0);
  expect(await readme.getByRole("link").allTextContents()).toEqual(["site"]);
  // Of the four images only the icon from within the package has a source.
  expect(await readme.locator("img[src]").count()).toBe(1);
  // The handler would set 1 and the script 2, so undefined means that neither has run.
  expect(await page.evaluate("window.ran")).toBeUndefined();
  await page.keyboard.press("Escape");

  registry.state.spoil = (path, body) => {
    if (path.endsWith(".tgz")) {
      // Flips one bit and leaves the length as it is, so only a look at the content can tell. A
      // gzip file ends with 8 bytes of checksum and size; the ninth from the end lies just before
      // them, in the compressed data.
      body[body.length - 9] = (body[body.length - 9] ?? 0) ^ 1;
    }

    return body;
  };
  await install(page, "wild");
  await page.getByText("Failed to download wild@1.0.0").waitFor();
  // Reading the folder fails if it is missing, so this expects it to exist and to be empty.
  expect(await readdir(join(home, "user-data/public-extensions"))).toEqual([]);
});

it("lets the organisation decide what runs, as soon as it says so", async () => {
  const platform = await startPlatform();
  onTestFinished(platform.stop);
  // Besides their text in the status bar, banned and held mark the body of the page, which
  // removing the status bar item would not undo.
  const registry = await openRegistry(
    getExtension("own"),
    getExtension("own", { version: "2.0.0" }),
    ...["banned", "held"].map((name) =>
      getExtension(name, {
        files: {
          "dist/index.js": `document.body.dataset.${name} = "true"; ${getStatusBarCode(name, `${name} 1.0.0`)}`,
        },
      }),
    ),
    getExtension("pushed"),
    getExtension("pushed", { version: "2.0.0" }),
    getExtension("pushed", { version: "3.0.0" }),
  );
  // Takes the place of the browser: it writes the address it is given into a file, where the test
  // can read it. It has to be executable and come first in the PATH, which the profile sees to.
  await writeFile(join(home, "xdg-open"), `#!/bin/sh\necho "$1" >> "${home}/opened"`, {
    mode: 0o755,
  });
  await writeFile(join(home, ".profile"), `PATH="${home}:$PATH"`);
  const { page } = await open({ ...platform.environment, ...registry.environment });
  const runs = (text: string) => page.getByText(text, { exact: true });
  await showMarketplace(page);

  for (const name of ["banned", "held"]) {
    await install(page, name);
    await runs(`${name} 1.0.0`).waitFor();
  }

  await install(page, "own");
  await runs("own 2.0.0").waitFor();

  platform.identity.lifetime = 15;
  // Each claim meets another case. banned must go, held may stay but not run, and pushed arrives
  // without being asked for. The ranges choose the version: pushed gets 2.0.0 although 3.0.0
  // exists, and own goes back from 2.0.0 to 1.0.0.
  platform.identity.claims = {
    extensions_blacklisted: ["banned"],
    extensions_disallowed: ["held"],
    extensions_pushed: ["pushed@^2.0.0", "own@^1.0.0"],
  };
  await page.getByRole("button", { name: "Sign in", exact: true }).click();
  // Empty until the sign-in has opened an address, so it can be polled from the start.
  const readOpened = () => readFile(join(home, "opened"), "utf8").catch(() => "");
  await expect.poll(readOpened).not.toBe("");
  await visitIdentityServer((await readOpened()).trim(), "id-of-anna");

  await runs("pushed 2.0.0").waitFor();
  await runs("banned 1.0.0").waitFor({ state: "detached" });

  // Of several notices, only the newest shows.
  for (const notice of [
    "banned was uninstalled: your organization has blacklisted it.",
    "1 extension held back: your organization does not allow it.",
  ]) {
    await page.getByText(notice).waitFor({ state: "attached" });
  }

  await runs("held 1.0.0").waitFor({ state: "detached" });
  // What they have changed in the page is gone with them.
  expect(await page.locator("body[data-banned]").count()).toBe(0);
  await runs("own 1.0.0").waitFor();
  // held is still on the disk although it does not run, which is how it can return without a new
  // installation; banned is gone altogether.
  await expect.poll(listVersions).toEqual(["held/1.0.0", "own/1.0.0", "pushed/2.0.0"]);

  // Nobody signs in again, so the application has to fetch the new claims by itself. What the
  // organisation alone had brought leaves, and own returns to the version the user had chosen.
  platform.identity.claims = {};
  await runs("held 1.0.0").waitFor();
  await runs("pushed 2.0.0").waitFor({ state: "detached" });
  await runs("own 2.0.0").waitFor();
  await expect.poll(listVersions).toEqual(["held/1.0.0", "own/2.0.0"]);

  platform.identity.claims = { extensions_disallowed: ["held"] };
  await runs("held 1.0.0").waitFor({ state: "detached" });
  // The mark that held has left on the body has to go in this case too, where it is merely held
  // back.
  await page.locator("body[data-held]").waitFor({ state: "detached" });
});
