import type { EarlyStart } from "#core/desktop-access/main/contracts.ts";
import { beginDesktop } from "#desktop/main/begin-desktop.ts";
import { createCommandLine } from "#desktop/main/system/command-line.ts";
import { findInstallation, isReplaced } from "#desktop/main/system/installation.ts";
import { becomeSingleInstance, type Start } from "#desktop/main/system/single-instance.ts";
import { catchUpWithUpdate } from "#desktop/main/system/versions.ts";

/**
 * Makes sure that the application runs once, and begins its desktop shell. Gives nothing when it runs
 * already: that one knows of this start by then.
 */
export const startEarly = async (
  name: string,
  userDataFolder: string,
): Promise<EarlyStart | undefined> => {
  const waiting: Start[] = [];
  let onLaterStart = (start: Start): unknown => waiting.push(start);
  let isEnding = () => false;

  const letOthersStart = await becomeSingleInstance(
    userDataFolder,
    { arguments: process.argv.slice(2), workingFolder: process.cwd() },
    (start) => onLaterStart(start),
    () => isEnding(),
  );

  if (!letOthersStart) {
    return undefined;
  }

  const installation = findInstallation();

  // While this start waited for the one before it to end, an update may have taken this version's place.
  if (installation && ((await catchUpWithUpdate(installation.folder)) || isReplaced())) {
    letOthersStart();
    process.execve?.(installation.launcher, [installation.launcher, ...process.argv.slice(2)]);
  }

  const debuggingPort = createCommandLine().valueOf("remote-debugging-port");

  return {
    beginning: beginDesktop({
      name,
      userDataFolder,
      browserSwitches: debuggingPort ? [`--remote-debugging-port=${debuggingPort}`] : [],
    }),
    takeLaterStarts: (take, isEndingNow) => {
      onLaterStart = take;
      isEnding = isEndingNow;
      waiting.splice(0).forEach(take);
    },
    letOthersStart,
  };
};
