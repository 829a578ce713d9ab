import { execFile, spawn } from "node:child_process";
import { once } from "node:events";
import type { Readable } from "node:stream";
import { promisify } from "node:util";

/** A screen of its own, with a window manager, for tests that open real windows. */
export type TestDisplay = {
  /** For example ":99". */
  readonly name: string;
  /** What a program needs to open its windows there. */
  readonly environment: NodeJS.ProcessEnv;
  /** Writes what the screen shows to a PNG file. */
  readonly screenshot: (path: string) => Promise<void>;
  readonly stop: () => Promise<void>;
};

const firstOutput = async (program: string, output: Readable) => {
  await once(output, "readable");
  const text: Buffer | null = output.read();

  if (!text) {
    throw new Error(`${program} did not start`);
  }

  return String(text).trim();
};

export const startDisplay = async (): Promise<TestDisplay> => {
  // The server ends with the process that started it, and all programs on the display end with the server.
  const server = spawn(
    "setpriv",
    ["--pdeathsig=TERM", "Xvfb", "-displayfd", "1", "-screen", "0", "1600x1000x24"],
    { stdio: ["ignore", "pipe", "ignore"] },
  );
  const serverEnded = once(server, "exit");
  const name = `:${await firstOutput("Xvfb", server.stdout)}`;
  const environment = {
    ...process.env,
    DISPLAY: name,
    // On a developer's own desktop, programs would prefer these to the display.
    WAYLAND_DISPLAY: undefined,
    XDG_SESSION_TYPE: "x11",
  };

  const windowManager = spawn("openbox", ["--startup", "echo ready"], {
    env: environment,
    stdio: ["ignore", "pipe", "ignore"],
  });
  const windowManagerEnded = once(windowManager, "exit");
  await firstOutput("openbox", windowManager.stdout);

  return {
    name,
    environment,
    screenshot: async (path) => {
      await promisify(execFile)("import", ["-window", "root", path], { env: environment });
    },
    stop: async () => {
      server.kill();
      await Promise.all([serverEnded, windowManagerEnded]);
    },
  };
};
