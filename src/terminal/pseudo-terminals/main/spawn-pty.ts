import type { IPty } from "@lydell/node-pty";
import { getInjectable } from "#core/container/injectable.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import { endProgramTreeInjectionToken } from "#storage/child-processes/main/contracts.ts";
import { type PseudoTerminal, type SpawnPty, spawnPtyInjectionToken } from "./contracts.ts";

/** In milliseconds, for programs that save something when their terminal goes. */
const grace = 1_000;

export const spawnPtyInjectable = getInjectable({
  id: "spawn-pty",
  injectionToken: spawnPtyInjectionToken,
  causesSideEffects: true,
  instantiate: async (di): Promise<SpawnPty> => {
    const endProgramTree = di.inject(endProgramTreeInjectionToken);
    // The start has no use for it.
    const { spawn } = await import("@lydell/node-pty");

    return (command, args, options): PseudoTerminal => {
      const pty = spawn(command, [...args], { ...options, env: { ...options.env } }) as IPty & {
        readonly destroy: Disposer;
      };
      let hasEnded = false;
      let looking: NodeJS.Timeout | undefined;

      pty.onExit(() => {
        hasEnded = true;
        clearTimeout(looking);
      });

      return {
        get pid() {
          return pty.pid;
        },
        get cols() {
          return pty.cols;
        },
        get rows() {
          return pty.rows;
        },
        write: (text) => pty.write(text),
        resize: (columns, rows) => pty.resize(columns, rows),
        kill: () => {
          if (!hasEnded && !looking) {
            // A shell that waits for the rest of a key sequence hears no signal before its terminal has gone.
            pty.destroy();
            looking = setTimeout(() => endProgramTree(pty.pid), grace);
          }
        },
        onData: (listener) => pty.onData(listener),
        onExit: (listener) => pty.onExit(listener),
        pause: () => pty.pause(),
        resume: () => pty.resume(),
      };
    };
  },
});
