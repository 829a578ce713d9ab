/*
 * Runs the packaged application through updates and looks at what lies in its folders afterwards.
 * The package is built once, and a copy with its version rewritten serves as the update. Each test
 * works on a fresh copy in a folder of its own; publish puts a signed release on a local server,
 * and start runs the application with that server as its feed and the test's public key. The tests
 * then read versions from the application, next and previous folders. What was published stays on
 * the server for later tests until it is replaced or cleared.
 */
import { execFileSync, spawn } from "node:child_process";
import { createHash, generateKeyPairSync, sign } from "node:crypto";
import { once } from "node:events";
import {
  cp,
  mkdir,
  mkdtemp,
  readFile,
  readlink,
  rename,
  rm,
  symlink,
  writeFile,
} from "node:fs/promises";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, afterEach, beforeAll, beforeEach, expect, it, vi } from "vitest";
import { becomeSingleInstance } from "#desktop/main/system/single-instance.ts";
import { takePlace } from "#desktop/main/system/versions.ts";
import manifest from "#package.json" with { type: "json" };
import { getCliProgram } from "#shell/command-line/places.ts";
import { getFeedName, getSignedText, type Release } from "#shell/updates/contracts.ts";
import { connectAsUser } from "./connect-as-user.ts";
import { startDisplay, type TestDisplay } from "./display.ts";

const newVersion = "2099.1.1-latest";
const feedName = getFeedName("latest", process.platform, process.arch);
const { publicKey, privateKey } = generateKeyPairSync("ed25519");
/**
 * The lowest xz level on all cores, as the archives are unpacked again soon and their size doesn't
 * matter.
 */
const fast = { env: { ...process.env, XZ_OPT: "-0 -T0" }, stdio: "pipe" } as const;

/** What the feed's server has beside it, by name. */
const served = new Map<string, Buffer>();
/**
 * Names are looked up without their leading slash. What isn't in the map gets a 404, so clearing
 * the map is enough to take the feed away.
 */
const server = createServer((request, response) => {
  const content = served.get(request.url?.slice(1) ?? "");
  response.writeHead(content ? 200 : 404).end(content);
});

let display: TestDisplay;
let packages: string;
let folder: string;
let newArchive: Buffer;

// The order matters: the package is unpacked, copied, given its new version and only then packed
// again. Port 0 has the system choose a free port, which start reads back from the server.
beforeAll(async () => {
  display = await startDisplay();
  server.listen(0, "127.0.0.1");
  packages = await mkdtemp(join(tmpdir(), "ostrel-packages-"));
  execFileSync(process.execPath, ["tools/package.ts", packages], fast);
  const archive = `ostrel-desktop-${manifest.version}-${process.platform}-${process.arch}.tar.xz`;
  execFileSync("tar", ["-xf", join(packages, archive), "-C", packages]);

  // The same application under a newer version stands in for a newer one.
  const newer = join(packages, "newer");
  // Without verbatimSymlinks, cp would turn relative links into absolute ones that lead back into
  // the folder copied from.
  await cp(join(packages, "Ostrel"), join(newer, "Ostrel"), {
    recursive: true,
    verbatimSymlinks: true,
  });

  // The version is replaced wherever it occurs in these three. versionIn reads the first of them.
  for (const file of ["package.json", "static/build/main.cjs", "static/build/start-main.cjs"]) {
    const path = join(newer, "Ostrel/application", file);
    const text = await readFile(path, "utf8");
    await writeFile(path, text.replaceAll(manifest.version, newVersion));
  }

  execFileSync("tar", ["-cJf", join(packages, "new.tar.xz"), "-C", newer, "Ostrel"], fast);
  newArchive = await readFile(join(packages, "new.tar.xz"));
}, 300_000);

afterAll(async () => {
  server.close();
  await display.stop();
  await rm(packages, { recursive: true, force: true });
});

beforeEach(async () => {
  // The spaces in the name are part of the test: each path to the application has one.
  folder = await mkdtemp(join(tmpdir(), "my applications "));
  await cp(join(packages, "Ostrel"), join(folder, "Ostrel"), {
    recursive: true,
    verbatimSymlinks: true,
  });
});

afterEach(async () => {
  // Retries, as processes that are just ending can still hold or write files here.
  await rm(folder, { recursive: true, force: true, maxRetries: 10 });
});

/**
 * Size and hash are of newArchive whatever archive is served, and the signature is made before the
 * changes are laid over the release. So another archive no longer fits its release, and a changed
 * field no longer fits its signature.
 */
const publish = (archive = newArchive, changed: Partial<Release & { signature: string }> = {}) => {
  const release = {
    version: newVersion,
    file: "new.tar.xz",
    size: newArchive.length,
    sha512: createHash("sha512").update(newArchive).digest("hex"),
  };
  // Ed25519 brings its own hash, so Node.js wants null in place of an algorithm.
  const signature = sign(null, Buffer.from(getSignedText(feedName, release)), privateKey);
  served.set("new.tar.xz", archive);
  served.set(
    feedName,
    Buffer.from(
      JSON.stringify({ ...release, signature: signature.toString("base64"), ...changed }),
    ),
  );
};

/**
 * Resolves once the page has put something into its root element, so callers can look for texts
 * right away. Calls within one test share a home folder, which is how settings live on from one
 * start to the next. Variables set to undefined are not passed on, so the application can't find
 * the real user's folders through them.
 */
const start = async () => {
  const home = join(folder, "home");
  await mkdir(home, { recursive: true });
  const application = spawn(
    join(folder, "Ostrel/ostrel"),
    [`--user-data-dir=${join(home, "user-data")}`, "--remote-debugging-port=0"],
    {
      env: {
        ...display.environment,
        HOME: home,
        XDG_CONFIG_HOME: undefined,
        XDG_DATA_HOME: undefined,
        OSTREL_UPDATE_FEED: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
        OSTREL_UPDATE_PUBLIC_KEY: publicKey
          .export({ format: "der", type: "spki" })
          .toString("base64"),
      },
      stdio: "ignore",
    },
  );
  const page = await connectAsUser(join(home, "user-data"));
  await page.locator("#app > *").first().waitFor({ state: "attached" });

  // The link in /proc names the executable that the process runs by now, which can be another than
  // the one spawned if that replaced itself.
  return {
    page,
    program: await readlink(`/proc/${application.pid}/exe`),
    end: async (signal: NodeJS.Signals = "SIGTERM") => {
      // Listens before the signal is sent, so that a quick exit isn't missed.
      const ended = once(application, "exit");
      application.kill(signal);
      await ended;
      // The browser leaves its debugging port in this file. The next start gets another port and
      // must not be reached by the old one.
      await rm(join(home, "user-data/Browser/DevToolsActivePort"), { force: true });
    },
  };
};

/**
 * Rejects when the folder or its package.json is missing. Tests use this to show that a version is
 * gone or never came.
 */
const versionIn = async (name: string) =>
  JSON.parse(await readFile(join(folder, "Ostrel", name, "package.json"), "utf8")).version;

it("is the newer version after the next quit, which stays once its window is there", async () => {
  publish();
  const old = await start();
  await old.page.getByText(`Ostrel ${newVersion} is ready.`).waitFor();
  // Being ready changes nothing yet: the running version keeps its folder until it quits.
  expect(await versionIn("application")).toBe(manifest.version);
  await old.page.keyboard.press("Control+,");
  await old.page.getByLabel("Theme", { exact: true }).click();
  await old.page.getByRole("option", { name: "Light", exact: true }).click();
  await old.end();
  expect(await versionIn("application")).toBe(newVersion);

  const current = await start();
  // Tabs and settings are as they were.
  await current.page.getByText("Light", { exact: true }).waitFor();
  // The older version is removed some time after the new window is there, hence the repeated look.
  await vi.waitFor(() => expect(versionIn("previous")).rejects.toThrow());
  await current.end();
  expect(await versionIn("application")).toBe(newVersion);
});

it("is the newer version at the next start when it was killed, also without a network", async () => {
  publish();
  const old = await start();
  await old.page.getByText(`Ostrel ${newVersion} is ready.`).waitFor();
  // SIGKILL leaves the application no moment to put the new version in place, so the next start
  // has to do it.
  await old.end("SIGKILL");
  expect(await versionIn("application")).toBe(manifest.version);

  // From here the feed answers 404, so the newer version can only come from what is already on the
  // disk.
  served.clear();
  const current = await start();
  expect(await versionIn("application")).toBe(newVersion);
  expect(current.program).toBe(join(folder, "Ostrel/application/node"));
  await vi.waitFor(() => expect(versionIn("previous")).rejects.toThrow());
  await current.end();
  expect(await versionIn("application")).toBe(newVersion);
});

it("stays as it is at the next start when what lies ready is older, or didn't reach its window", async () => {
  const at = (name: string) => join(folder, "Ostrel", name);
  await mkdir(at("next"));

  // The first version is older than the running one. The second is newer, but returned-from.json
  // names it as one that was given up. Both rounds must leave next alone, which has only a
  // package.json and couldn't run.
  for (const version of ["2020.1.1-latest", newVersion]) {
    await writeFile(at("next/package.json"), JSON.stringify({ version }));
    await writeFile(at("returned-from.json"), JSON.stringify({ version: newVersion }));
    const application = await start();
    expect(await versionIn("application")).toBe(manifest.version);
    await application.end();
  }
});

it("lets its command-line client be called by a link", async () => {
  const application = await start();
  // The link lies outside the application's folder and has another name than the client, with a
  // space in it.
  const link = join(folder, "a link");
  await symlink(
    join(folder, "Ostrel/application/resources", getCliProgram(process.platform, process.arch)),
    link,
  );
  const environment = { ...process.env, HOME: join(folder, "home") };
  expect(String(execFileSync(link, ["--help"], { env: environment }))).toContain("Usage: ostrel");
  await application.end();
});

it.each([
  {
    title: "a changed byte",
    // An xz file ends with the letter Z, so a last byte of 1 is a change for certain. The size
    // stays right, and only the hash can tell.
    spoil: () => publish(Buffer.concat([newArchive.subarray(0, -1), Buffer.from([1])])),
    told: "What arrived is not what the makers of Ostrel have published.",
  },
  {
    title: "an archive without an end",
    // The archive is whole but 1,000 bytes longer than its release says.
    spoil: () => publish(Buffer.concat([newArchive, Buffer.alloc(1_000)])),
    told: "What arrived is not what the makers of Ostrel have published.",
  },
])("stays as it is and says why when the archive has $title", async ({ spoil, told }) => {
  spoil();
  const application = await start();
  await application.page.getByText(told).waitFor();
  await application.end();
  expect(await versionIn("application")).toBe(manifest.version);
});

it("takes no news but that of its makers", async () => {
  // The signature is for 2099.1.1-latest while the release says 2099.1.2-latest. The archive
  // itself is the right one.
  publish(newArchive, { version: "2099.1.2-latest" });
  const application = await start();
  await application.page.getByText("The news of an update is not from the makers").waitFor();
  await application.end();
  await expect(versionIn("next")).rejects.toThrow();
});

it("is all of the newer version when it was started while the older one quit", async () => {
  const at = (name: string) => join(folder, "Ostrel", name);
  await cp(join(packages, "newer/Ostrel/application"), at("next"), {
    recursive: true,
    verbatimSymlinks: true,
  });
  const waits = Promise.withResolvers<void>();
  // The test process plays the older application that is quitting. Its last callback tells that
  // the started one has turned to it, so the folders are exchanged while that one is waiting.
  const letOthersStart = await becomeSingleInstance(
    join(folder, "home/user-data"),
    { arguments: [], workingFolder: "/" },
    () => {},
    () => {
      waits.resolve();

      return true;
    },
  );
  // Not awaited yet: the start goes on only after letOthersStart, further down.
  const starting = start();
  await waits.promise;
  takePlace(at(""));
  letOthersStart?.();
  const application = await starting;
  // The link in /proc follows renamed folders, so a process still in the older version's folder
  // would show that folder's new name.
  expect(application.program).toBe(at("application/node"));
  await application.end();
});

it("stays the newer version for a user who clicks often until its window is there", async () => {
  const at = (name: string) => join(folder, "Ostrel", name);
  await cp(at("application"), at("previous"), { recursive: true, verbatimSymlinks: true });
  // An empty script ends at once without a window, as a start does that only tells the running
  // application of itself.
  await writeFile(at("application/static/build/start-main.cjs"), "");
  // The first one runs. The others have told it of their start and have ended.
  await writeFile(at("trial"), `${process.pid}\n999999998\n999999999\n`);
  await once(spawn(at("ostrel"), { stdio: "ignore" }), "exit");
  // The older version still lies in previous, so nothing has gone back to it.
  expect(await versionIn("previous")).toBe(manifest.version);
});

it("returns to the version before when the new one doesn't reach its window twice", async () => {
  const at = (name: string) => join(folder, "Ostrel", name);
  await rename(at("application"), at("previous"));
  await cp(join(packages, "newer/Ostrel/application"), at("application"), {
    recursive: true,
    verbatimSymlinks: true,
  });
  await writeFile(at("application/static/build/start-main.cjs"), "process.exit(1)");
  await writeFile(at("trial"), "");

  // Both starts fail with the script above. The one after them is the first to run the older
  // version again.
  for (let attempt = 0; attempt < 2; attempt++) {
    await once(spawn(at("ostrel"), { stdio: "ignore" }), "exit");
  }

  // Offers the very version that failed, which must be reported and not taken once more.
  publish();
  const application = await start();
  await application.page.getByText(`Ostrel ${newVersion} could not open its window`).waitFor();
  await application.end();
  expect(await versionIn("application")).toBe(manifest.version);
});

it.each([["next"], ["previous"]])(
  "starts when it was cut off with its new version in %s",
  async (name) => {
    // No application folder is left, as after a cut between two renames. The start must make one
    // from the folder that is there.
    await rename(join(folder, "Ostrel/application"), join(folder, "Ostrel", name));
    await (await start()).end();
  },
);
