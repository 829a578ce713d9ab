import { spawn } from "node:child_process";
import { provide } from "#core/container/injectable.ts";
import { endProgramTreeInjectionToken } from "./contracts.ts";

/** In seconds, for programs that save something when they are asked to end. */
const grace = 2;

const script = `
  programs=$(ps -A -o pid= -o ppid= | awk -v root="$1" '
    { parent[$1] = $2 }
    END { for (id in parent) { above = id; while (above && above != root) above = parent[above]; if (above) print id } }
  ')
  kill -TERM $programs; sleep ${grace}; kill -KILL $programs
`;

/**
 * Ends a program with all that it has started, whether they want to or not. That is done by a process of
 * its own, since the application may be about to end itself.
 */
export const endProgramTree = (processId: number | undefined): void => {
  if (processId === undefined) {
    return;
  }

  const [command, args] =
    process.platform === "win32"
      ? ["taskkill", ["/pid", String(processId), "/t", "/f"]]
      : ["/bin/sh", ["-c", script, "end-programs", String(processId)]];

  spawn(command as string, args as string[], { detached: true, stdio: "ignore" }).unref();
};

export const endProgramTreeInjectable = provide(endProgramTreeInjectionToken, () => endProgramTree);
