/*
 * Gives tests a throwaway desktop session: a temporary home, a runtime folder inside it and a
 * private message bus. Programs join it through the returned environment, and stop must be called
 * to end the bus and remove the home.
 */
import { spawn } from "node:child_process";
import { once } from "node:events";
import { existsSync, mkdirSync, mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";

/** A desktop session of its own, with an empty home and nobody on its bus. */
export const startSession = async () => {
  const home = mkdtempSync(join(tmpdir(), "session-"));
  const runtime = join(home, "runtime");
  const environment = { PATH: process.env.PATH, HOME: home, XDG_RUNTIME_DIR: runtime };
  mkdirSync(runtime, { mode: 0o700 });

  const bus = spawn("dbus-daemon", ["--session", "--nofork", "--print-address"], {
    env: environment,
    stdio: ["ignore", "pipe", "ignore"],
  });
  // The bus prints its address as its first output; trim takes off the line break.
  const [address] = await once(bus.stdout, "data");

  return {
    environment: { ...environment, DBUS_SESSION_BUS_ADDRESS: String(address).trim() },
    stop: async () => {
      bus.kill();
      // The home goes only after the bus has exited, since its runtime folder lies in there.
      await once(bus, "exit");
      rmSync(home, { recursive: true, force: true });
    },
  };
};

export const hasProgram = (program: string) =>
  (process.env.PATH ?? "").split(":").some((folder) => existsSync(join(folder, program)));
