/*
 * Runs the whole application against a new home folder for each test and goes the way of somebody
 * who makes extensions: create, build, install from npm, publish, clone, and call the scripts
 * meant for AI tools. The tests act through the page, change files below the home, or start npm
 * and scripts there, and then wait for what the page shows. `home` and `packagesPort` are shared
 * by the helpers and set anew before each test, so a test has to read them at the moment of use.
 * Whatever a helper starts, it also registers for stopping when the test is over.
 */
import { execFile } from "node:child_process";
import { once } from "node:events";
import { copyFile, mkdir, mkdtemp, readFile, rm, writeFile } from "node:fs/promises";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { dirname, join, resolve } from "node:path";
import { promisify } from "node:util";
import type { Page } from "playwright-core";
import { beforeEach, expect, it, onTestFinished } from "vitest";
import { installToolkit } from "./extension-examples.ts";
import { keepInstalledExtensions } from "./installed-extensions.ts";
import { openApplication } from "./open-application.ts";
import { getExtension, getStatusBarCode } from "./registry/extensions.ts";
import { startPublishingGate } from "./registry/start-publishing-gate.ts";
import { startRegistry } from "./registry/start-registry.ts";

let home: string;

// Listens on a port that the system picks and leaves it again, so `packagesPort` names one that
// was free a moment ago. Vitest runs `onTestFinished` callbacks in reverse order, so this removal,
// registered first, comes after the applications that tests open later are closed.
beforeEach(async () => {
  home = await mkdtemp(join(tmpdir(), "ostrel-making-"));
  const { leave } = await startStranger();
  await leave();
  onTestFinished(() => rm(home, { recursive: true, force: true, maxRetries: 5 }));
});

/**
 * Each call of `startStranger` overwrites this. Text that contains the port must therefore be
 * built after the last such call.
 */
let packagesPort: string;

/** Somebody else who has the port that packages are served at. */
const startStranger = async () => {
  // Answers every request with an empty JSON object, so the port is really served, only not by
  // Ostrel.
  const stranger = createServer((_, response) => void response.end("{}"));
  await once(stranger.listen(0, "127.0.0.1"), "listening");
  packagesPort = String((stranger.address() as AddressInfo).port);

  // The port is free again only once "close" has been emitted, so callers have to await `leave`.
  return { leave: () => once(stranger.close(), "close") };
};

/**
 * The given environment is spread last, so a test can override even the port for packages.
 */
const open = async (environment: NodeJS.ProcessEnv = {}) => {
  const { page, close } = await openApplication({
    home,
    environment: { OSTREL_EXTENSION_PACKAGES_PORT: packagesPort, ...environment },
  });
  onTestFinished(close);

  return page;
};

const getFolder = (name: string) => join(home, ".k8sostrel/extensions", name);

/**
 * Rejects when the program exits with another code than 0, so awaiting it is already a check. With
 * HOME in the test's folder, npm doesn't read the settings of whoever runs the tests from their
 * own home.
 */
const run = (program: string, folder: string, ...args: readonly string[]) =>
  promisify(execFile)(program, args, {
    cwd: folder,
    // Who starts the tests by npm hands its settings on.
    env: { ...process.env, npm_config_cafile: undefined, HOME: home },
  });

const runNpm = (folder: string, ...args: readonly string[]) => run("npm", folder, ...args);

/** Serves a repository with these files, and gives its address. */
const startRepository = async (files: Readonly<Record<string, string | Buffer>>) => {
  // Git can clone from plain files over HTTP, so a server that only reads below `.git` is enough
  // here. There is one such folder in a home, hence one repository for each test.
  const folder = join(home, "repository");
  const git = (...args: readonly string[]) => promisify(execFile)("git", args, { cwd: folder });

  for (const [path, content] of Object.entries(files)) {
    await mkdir(dirname(join(folder, path)), { recursive: true });
    await writeFile(join(folder, path), content);
  }

  await git("init");
  await git("add", ".");
  // The identity is given on the command line because a commit fails where git knows no user.
  await git("-c", "user.name=Anna", "-c", "user.email=anna@makers.test", "commit", "-m", "Begin");
  // Writes the lists of refs and packs that a client needs when the server can't compute them.
  // Without it, cloning from static files fails.
  await git("update-server-info");
  const server = createServer(async ({ url = "" }, response) => {
    // Git adds a query such as `?service=git-upload-pack` to its first request. Only the path may
    // be used to find the file.
    const { pathname } = new URL(url, "http://repository");
    const content = await readFile(join(folder, ".git", pathname)).catch(() => undefined);
    // Even an empty file gives a Buffer, which is truthy, so 404 is sent only when reading failed.
    response.writeHead(content ? 200 : 404).end(content);
  });
  await once(server.listen(0, "127.0.0.1"), "listening");
  onTestFinished(() => void server.close());

  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
};

/**
 * Returns once the text of the new extension is on the page, so callers can count on it running.
 * "Create" has to match exactly, as it is also the beginning of "Create extension".
 */
const create = async (page: Page, name: string) => {
  await page.getByRole("button", { name: "AI tools" }).click();
  await page.getByText("Create extension").click();
  await page.getByRole("textbox", { name: "Name" }).fill(name);
  await page.getByRole("button", { name: "Create", exact: true }).click();
  await page.getByText(`Hello World: ${name}`).waitFor();
};

it("makes an extension that runs at once, and takes each build of it", async () => {
  const page = await open();
  await create(page, "pod-notes");
  const folder = getFolder("pod-notes");
  const source = join(folder, "src/placeholder.injectable.tsx");
  // Replaces the first occurrence only, and builds unchanged sources if `from` isn't found. Each
  // `from` therefore has to fit what the calls before it left in the file.
  const change = async (from: string, to: string) => {
    await writeFile(source, (await readFile(source, "utf8")).replace(from, to));
    await runNpm(folder, "run", "build");
  };

  await installToolkit(folder);

  // Turns "Hello World: pod-notes" into "Changed pod-notes", the text that the rest of the test
  // takes as the sign of a working build.
  await change("Hello World:", "Changed");
  await page.getByText("Changed pod-notes").waitFor({ timeout: 2_000 });

  // Throws while the module is loaded, before it exports anything. The next change takes the line
  // out again, and the message has to go with it.
  await change("const Placeholder", 'throw new Error("no ink");\nconst Placeholder');
  await page.getByText(/could not load the new build of pod-notes: .*no ink/).waitFor();
  await change('throw new Error("no ink");\n', "");
  await page.getByText("Changed pod-notes").waitFor();
  await page.getByText("no ink").waitFor({ state: "detached" });

  // Throws while drawing instead of while loading. The original function body is left to `Old`, so
  // the file still compiles, and replacing `failing` by the first text restores it exactly.
  const failing = 'Placeholder = () => { throw new Error("no paper"); };\nexport const Old = () =>';
  await change("Placeholder = () =>", failing);
  await page.getByText(/"pod-notes" failed to draw .* so Ostrel turned it off/).waitFor();
  await change(failing, "Placeholder = () =>");
  await page.getByText("Changed pod-notes").waitFor();
});

it("gives npm what extensions are built with, and leaves no trace of this computer in lock files", async () => {
  await open();
  const folder = join(home, "built");
  await mkdir(folder);
  // Npm looks for a package.json in the folders above if there is none here. This keeps the
  // installation in `folder`.
  await writeFile(join(folder, "package.json"), "{}");
  const npmrc = join(home, ".k8sostrel/current-extension-scaffold/.npmrc");
  // The application writes this file at some time after its start. A missing file counts as empty
  // text, so polling goes on until the port is in it.
  await expect.poll(() => readFile(npmrc, "utf8").catch(() => "")).toContain(packagesPort);
  await copyFile(npmrc, join(folder, ".npmrc"));

  // The only one that needs no library of others
  await runNpm(folder, "install", "@k8sostrel/typescript");
  // Reading is the check: it rejects if the package came without this file.
  await readFile(join(folder, "node_modules/@k8sostrel/typescript/config/base.json"));
  const lock = await readFile(join(folder, "package-lock.json"), "utf8");
  expect(lock).toContain("node_modules/@k8sostrel/typescript");
  // The next Ostrel may have other contents under the same version.
  expect(lock).not.toMatch(/127\.0\.0\.1|integrity/);

  // Extensions from before it was encrypted
  await writeFile(
    join(folder, ".npmrc"),
    (await readFile(npmrc, "utf8")).replace("https:", "http:"),
  );
  // The error of `execFile` includes what npm wrote to stderr, so this finds the advice that users
  // would see in their terminal.
  await expect(runNpm(folder, "view", "@k8sostrel/injectable")).rejects.toThrow(
    `Put this into .npmrc: @k8sostrel:registry=https://127.0.0.1:${packagesPort}/ and cafile=`,
  );
  await copyFile(npmrc, join(folder, ".npmrc"));

  // Lock files from before an upgrade name versions that are gone.
  const { stdout } = await runNpm(folder, "view", "@k8sostrel/injectable@26.0.1", "version");
  expect(stdout.trim()).toBe("26.0.1");

  // Builds notice when a newer Ostrel says more of its types.
  const declarations = join(folder, "node_modules/@k8sostrel/declarations");
  // Not recursive: the folder above is there because of the installation before.
  await mkdir(declarations);
  await writeFile(join(declarations, "package.json"), '{"ostrelDigest":"that of an older one"}');
  // Made absolute here, since the program runs with `folder` as its working directory.
  const typesCheck = resolve("programs/extension-toolkit/package-build/ostrel-types-check.ts");
  const checked = await run(process.execPath, folder, typesCheck, "--version");
  expect(checked.stdout).toContain("Ostrel has changed since its types were installed");
});

it("publishes an extension with the user's sign-in and code, for others to find and install", async () => {
  const registry = await startRegistry([]);
  onTestFinished(registry.stop);
  const gate = await startPublishingGate(registry, "123456");
  onTestFinished(gate.stop);
  // Takes the place of the program that opens the browser on Linux: it appends each address to a
  // file instead. The `.profile` below puts the home first in PATH, so that shells which read it
  // find this one before the system's.
  await writeFile(join(home, "xdg-open"), `#!/bin/sh\necho "$1" >> "${home}/opened"`, {
    mode: 0o755,
  });
  await writeFile(join(home, ".profile"), `PATH="${home}:$PATH"`);
  const page = await open(gate.environment);
  await create(page, "shared-notes");
  await installToolkit(getFolder("shared-notes"));

  await page.getByRole("button", { name: "Publish" }).click();
  const dialog = page.getByRole("dialog");
  await dialog.getByText("package.json names no license.").waitFor();
  await dialog
    .getByText("The README still has text that every new extension begins with.")
    .waitFor();
  await page.keyboard.press("Escape");
  // Wait until the dialog is gone, or the next click could meet it while it closes.
  await dialog.waitFor({ state: "detached" });
  await page.getByRole("button", { name: "Publish" }).click();
  await dialog.getByRole("button", { name: "Publish", exact: true }).click();
  const readOpened = () => readFile(join(home, "opened"), "utf8").catch(() => "");
  await expect.poll(readOpened).toContain("/login/1");
  // Visits the sign-in address as the user's browser would. The trimmed text is one address only
  // as long as the application has opened just one.
  await fetch((await readOpened()).trim());

  // The gate was started with 123456, so the first code is refused, and the same dialog has to
  // take the second.
  for (const [code, next] of [
    ["000000", "npm did not take that code."],
    ["123456", "shared-notes 0.1.0 is on npm."],
  ] as const) {
    await dialog.getByRole("textbox", { name: "One-time password" }).fill(code);
    await dialog.getByRole("button", { name: "Publish", exact: true }).click();
    await dialog.getByText(next).waitFor();
  }

  await dialog.getByRole("button", { name: "Open Marketplace" }).click();
  const card = page
    .locator(".Marketplace")
    .getByRole("group", { name: "shared-notes", exact: true });
  await card.getByRole("button", { name: "Install" }).click();
  await page.getByRole("dialog").getByRole("button", { name: "Install", exact: true }).click();
  await page.getByText("shared-notes is installed and running.").waitFor();
});

it("clones the sources of an extension, also beside another of its name, and opens them for editing", async () => {
  const own = join(home, "own-notes");
  await mkdir(own);
  await writeFile(
    join(own, "package.json"),
    '{"name":"notes","version":"1.0.0","main":"index.js"}',
  );
  await writeFile(join(own, "index.js"), getStatusBarCode("notes", "notes of my own"));
  await keepInstalledExtensions(home, [join(own, "package.json")]);
  // Has to come before the repository and the application are set up, as both are given the port
  // that this call picks.
  const stranger = await startStranger();
  // `main` lies in `dist`, which is not in the repository, and a dependency comes from Ostrel's
  // own port. The text from these sources can only appear after installing and building have
  // worked.
  const repository = await startRepository({
    ".npmrc": `@k8sostrel:registry=http://127.0.0.1:${packagesPort}/`,
    "package.json": JSON.stringify({
      name: "notes",
      version: "1.0.0",
      main: "dist/index.js",
      scripts: { build: "mkdir dist && cp index.js dist" },
      devDependencies: { "@k8sostrel/typescript": "^1.0.0" },
    }),
    "index.js": getStatusBarCode("notes", "notes from their sources"),
  });
  const registry = await startRegistry([
    getExtension("notes", { manifest: { repository: { type: "git", url: `git+${repository}` } } }),
  ]);
  onTestFinished(registry.stop);
  const page = await open(registry.environment);
  await page.getByText("notes of my own", { exact: true }).waitFor();
  await page.getByRole("treeitem", { name: "Extensions" }).click();
  const openDetails = async () => {
    await page.getByRole("treeitem", { name: "Browse Marketplace" }).click();
    await page.locator(".Marketplace").getByRole("button", { name: "notes", exact: true }).click();
  };
  const clone = async () => {
    await page.getByRole("button", { name: "Clone" }).click();
    // `last` picks the newest of the dialogs that have this text.
    const question = page.getByRole("dialog").filter({ hasText: "Clone notes?" }).last();
    await question.getByRole("button", { name: "Clone" }).click();
  };

  await openDetails();
  await clone();
  await page
    .getByText(`Another program or user of this computer has port ${packagesPort}`)
    .waitFor();
  // The same application has to manage now that the port is free, without a restart.
  await stranger.leave();
  await clone();
  const question = page.getByRole("dialog").filter({ hasText: `notes in ${own} is turned on.` });
  await question.last().getByRole("button", { name: "Install" }).click();

  await page.getByText("notes from their sources", { exact: true }).waitFor();
  // `count` doesn't wait, so this is asked only after the cloned one is seen running.
  expect(await page.getByText("notes of my own").count()).toBe(0);
  await page.getByText(/extensions\/notes#/).waitFor();
  await page.getByRole("dialog").waitFor({ state: "detached" });

  await openDetails();
  await clone();
  await page.getByText(`notes is already cloned into ${getFolder("notes")}.`).waitFor();
});

it("lets AI tools ask for publishing and report what extensions can't do, and tells them what became of it", async () => {
  const page = await open();
  await create(page, "tool-notes");
  // Resolves for failures, too, so that tests can compare the exit code together with the text:
  // stdout after success, stderr otherwise.
  const run = (script: string, ...args: readonly string[]) =>
    promisify(execFile)(
      process.execPath,
      [join(home, ".k8sostrel/extensions/extension-development-instructions", script), ...args],
      { cwd: getFolder("tool-notes") },
    ).then(
      ({ stdout }) => ({ code: 0, text: stdout }),
      ({ code, stderr }) => ({ code, text: stderr }),
    );
  // Not awaited yet: the script ends only when the dialog is closed, which happens two steps
  // below.
  const publishing = run("publish-extension.mjs");
  await page.getByRole("dialog").getByText("tool-notes").first().waitFor();
  await page.getByRole("button", { name: "Cancel" }).click();
  expect(await publishing).toEqual({
    code: 1,
    text: "The user closed Publish without publishing.\n",
  });
  expect(await run("publish-extension.mjs", "--directory", home)).toEqual({
    code: 1,
    text: `Publishing failed:\n${home} holds no extension: it has no package.json.\n`,
  });
  expect(
    await run(
      "report-missing-capability.mjs",
      ...["--capability", "Extensions can't draw maps", "--area", "user-interface"],
    ),
  ).toEqual({ code: 0, text: "Reported to Ostrel.\n" });
});
