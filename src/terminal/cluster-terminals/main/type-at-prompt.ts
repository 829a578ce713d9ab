import { make } from "#core/container/injectable.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { execFileInjectionToken } from "#storage/child-processes/contracts.ts";
import { typeAtPromptChannel } from "../channels.ts";
import { runningShellsInjectable } from "./running-shells.ts";

/** Whether a shell waits for a command, and no program of its own has the terminal. Windows doesn't tell. */
export const isShellInFrontInjectable = make("is-shell-in-front", (di) => {
  const execFile = di.inject(execFileInjectionToken);

  return async (processId: number): Promise<boolean> => {
    const groups = await execFile({
      filePath: "ps",
      args: ["-o", "pgid=,tpgid=", "-p", String(processId)],
    });
    const [own, inFront] = groups.isOk ? groups.value.trim().split(/\s+/) : [];

    return own !== undefined && own === inFront;
  };
});

/**
 * Whether a shell asks for a command. It has nothing written while it reads something else, such as a password, and only
 * "> ", ">> " or "heredoc> " while a command goes on.
 */
const isPrompt = (line: string) => line.trim() !== "" && !/^[a-z ]*>+ ?$/.test(line);

export const typeAtPromptListenerInjectable = getRequestChannelListenerInjectable({
  channel: typeAtPromptChannel,
  getHandler:
    (di) =>
    async ({ tabId, text, isLocal }) => {
      const shell = di.inject(runningShellsInjectable).get(tabId);

      if (!shell) {
        return false;
      }

      const before = shell.typed();
      const isFree =
        before.times === 0 ||
        (isLocal &&
          !before.isLineBegun &&
          isPrompt(shell.line()) &&
          (await di.inject(isShellInFrontInjectable)(shell.pty.pid)));

      // The user may have gone on meanwhile.
      if (!isFree || shell.typed() !== before) {
        return false;
      }

      shell.write(text);

      return true;
    },
});
