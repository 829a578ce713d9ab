import { spawn } from "node:child_process";
import { once } from "node:events";
import { dirname, resolve } from "node:path";
import { setTimeout } from "node:timers/promises";
import { pathToFileURL } from "node:url";
import { runProgram } from "./run-program.ts";

/** Without a desktop's help, an opener lives as long as the browser it started. */
const longestRefusal = 3_000;

const handOver = async (
  program: string,
  parameters: readonly string[],
  environment: NodeJS.ProcessEnv,
) => {
  const child = spawn(program, parameters, { detached: true, stdio: "ignore", env: environment });
  const ended = await Promise.race([
    once(child, "exit"),
    setTimeout(longestRefusal, undefined, { ref: false }),
  ]);
  child.unref();

  if (ended && ended[0] !== 0) {
    throw new Error(`${program} refused to open "${parameters.at(-1)}"`);
  }
};

/** Opens an address with what the user chose for it. Rejects when the system refuses. */
export const openExternally = async (address: string, environment = process.env) => {
  const { href } = new URL(address);

  switch (process.platform) {
    case "darwin":
      return handOver("open", [href], environment);
    case "win32":
      return handOver("rundll32", ["url.dll,FileProtocolHandler", href], environment);
    default:
      return handOver("xdg-open", [href], environment);
  }
};

const selectInFileManager = (path: string, environment: NodeJS.ProcessEnv) => {
  // A comma would part the list of items.
  const item = pathToFileURL(path).href.replaceAll(",", "%2C");

  return runProgram(
    "dbus-send",
    [
      "--session",
      "--print-reply",
      "--dest=org.freedesktop.FileManager1",
      "/org/freedesktop/FileManager1",
      "org.freedesktop.FileManager1.ShowItems",
      `array:string:${item}`,
      "string:",
    ],
    { environment },
  );
};

/** Shows a file selected in the file manager, or at least the folder it lies in. */
export const showInFileManager = async (path: string, environment = process.env) => {
  const item = resolve(path);

  if (process.platform === "darwin") {
    return handOver("open", ["-R", item], environment);
  }

  if (
    process.platform === "win32" ||
    (await selectInFileManager(item, environment)) === undefined
  ) {
    await openExternally(pathToFileURL(dirname(item)).href, environment);
  }
};
