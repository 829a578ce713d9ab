import { createRequire } from "node:module";
import { homedir } from "node:os";
import { dirname, join } from "node:path";
import { setFlagsFromString } from "node:v8";
import { runInNewContext } from "node:vm";
import { createCommandLine } from "#desktop/main/system/command-line.ts";
import { createNamedFolders } from "#desktop/main/system/named-folders.ts";
import { tellFailedStart } from "#desktop/main/tell-failed-start.ts";
import manifest from "#package.json" with { type: "json" };
import { startEarly } from "./early-start.ts";
import { prepareToRunWithCodeCache } from "./run-with-code-cache.ts";

// The application's entry. It begins what takes longest, and beside that runs the main bundle with what
// the engine compiled at the last start.

/** What the build makes of main's bundle. */
type ModuleFunction = (
  this: unknown,
  exports: unknown,
  require: NodeJS.Require,
  module: { readonly exports: typeof import("./main.ts") },
  file: string,
  folder: string,
) => void;

const runMainBundle = (userDataFolder: string) => {
  const file = join(import.meta.dirname, "main.cjs");
  const run = prepareToRunWithCodeCache({
    file,
    cacheDirectory: join(userDataFolder, "Main Code Cache"),
    version: manifest.version,
  });
  const module = { exports: {} as typeof import("./main.ts") };

  (run() as ModuleFunction).call(
    module.exports,
    module.exports,
    createRequire(file),
    module,
    file,
    dirname(file),
  );

  return module.exports;
};

/**
 * By then the engine has kept what it compiled. It would refuse that at the next start if these settings had changed
 * before, and with them from the beginning a start takes longer.
 */
const endOfStart = 15_000;

/**
 * The engine would keep the room that it makes for all that a start creates, and would let the buffers of a download
 * lie until there are some 60 MB of them. In little room, one thread is the fastest to clean up.
 */
const holdLittleMemory = () => {
  setFlagsFromString("--semi-space-growth-factor=1");
  setFlagsFromString("--no-parallel-scavenge");
  setFlagsFromString("--external-memory-accounted-in-global-limit");
  setFlagsFromString("--external-memory-max-growing-factor=1.05");
  // Only this gives back the room that is free by now.
  setFlagsFromString("--expose-gc");
  runInNewContext("gc")({ type: "major", flavor: "last-resort" });
};

/** Node.js tells of every experimental part of it that we use, with which users can do nothing. */
const leaveOutExperimentalWarnings = () => {
  const listeners = process.listeners("warning");
  process.removeAllListeners("warning");
  process.on("warning", (warning) => {
    if (warning.name !== "ExperimentalWarning") {
      for (const tell of listeners) {
        tell(warning);
      }
    }
  });
};

/** The same that the main process settles on, which is not there yet. */
const getUserDataFolder = () => {
  const folders = createNamedFolders(manifest.productName);
  const applicationDataFolder = process.env.OSTREL_INTEGRATION_TESTING_DIR;

  if (applicationDataFolder) {
    folders.set("appData", applicationDataFolder);
  }

  return createCommandLine().valueOf("user-data-dir") || folders.get("userData");
};

/** Neither Node.js nor the programs that we run can work in a folder that has been removed. */
const leaveRemovedFolder = () => {
  try {
    process.cwd();
  } catch {
    process.chdir(homedir());
  }
};

const start = async (userDataFolder: string) => {
  const earlyStart = await startEarly(manifest.name, userDataFolder);

  if (earlyStart) {
    await runMainBundle(userDataFolder).startMain(earlyStart);
    setTimeout(holdLittleMemory, endOfStart).unref();
  }
};

// The launcher has set it for this process alone, not for the browser or the user's programs.
delete process.env.MALLOC_ARENA_MAX;
leaveOutExperimentalWarnings();
leaveRemovedFolder();
const folder = getUserDataFolder();

start(folder).catch((error: Error) => {
  console.error(error.message);
  tellFailedStart(error.message, folder);
  process.exit(1);
});
