import { type ChildProcess, spawn } from "node:child_process";
import { join } from "node:path";

/**
 * Starts the built application as a user would, in a home of its own: it registers itself with the system
 * and opens a socket there. Its user data lies in `user-data`.
 */
export const startApplication = (
  home: string,
  {
    environment,
    parameters = [],
    output = "ignore",
  }: {
    readonly environment: NodeJS.ProcessEnv;
    readonly parameters?: readonly string[];
    readonly output?: "ignore" | "pipe";
  },
): ChildProcess =>
  spawn(
    process.execPath,
    [
      "static/build/start-main.cjs",
      `--user-data-dir=${join(home, "user-data")}`,
      "--remote-debugging-port=0",
      ...parameters,
    ],
    {
      env: {
        // Applications that run side by side would take it from each other.
        OSTREL_EXTENSION_PACKAGES_PORT: "0",
        ...environment,
        HOME: home,
        XDG_CONFIG_HOME: undefined,
        XDG_DATA_HOME: undefined,
      },
      stdio: ["ignore", output, output === "pipe" ? "pipe" : "inherit"],
    },
  );
