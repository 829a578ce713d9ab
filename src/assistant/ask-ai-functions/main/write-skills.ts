/*
 * Writes what AI tools need on disk to call functions: one script that is shared, and a SKILL.md
 * for each function in the skills folders of a directory. The window sends the finished contents
 * over a channel. Each folder is first cleared of earlier function skills and then filled, while
 * the script is written alongside. Failures that come back as results are logged and not thrown,
 * so one bad folder does not hold up the others.
 */
import { homeDirectoryInjectionToken, joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { isWindowsInjectionToken } from "#core/platform/contracts.ts";
import {
  cliSocketInjectionToken,
  getCliPathInjectionToken,
} from "#shell/command-line/contracts.ts";
import {
  type FileResult,
  readDirectoryNamesInjectable,
  removePathInjectable,
  writeFileAtomicallyIfChangedInjectionToken,
  writeFileAtomicallyInjectionToken,
} from "#storage/file-system/contracts.ts";
import { type SkillFile, writeFunctionSkillsChannel } from "../channels.ts";
import { getInvocationScript, getInvocationScriptPath } from "../invocation-script.ts";
import { functionSkillPrefix } from "../skills.ts";

/** Removes what was written before, and leaves the user's own skills. */
export const clearFunctionSkills = make("clear-ask-ai-function-skills", (di) => {
  const joinPaths = di.inject(joinPathsInjectionToken);
  const remove = di.inject(removePathInjectable);

  return async (skillsFolder: string): Promise<FileResult> => {
    const names = await di.inject(readDirectoryNamesInjectable)(skillsFolder);

    if (!names.isOk) {
      // A skills folder that does not exist has nothing to clear, so this counts as success. Other
      // read errors go back to the caller.
      return names.error.code === "ENOENT" ? { isOk: true, value: undefined } : names;
    }

    // The prefix alone decides what is removed: "ostrel-function-acme-search" goes, "my-notes"
    // stays. Changing the prefix would leave folders behind that were written under the old one.
    const removals = await Promise.all(
      names.value
        .filter((name) => name.startsWith(functionSkillPrefix))
        .map((name) => remove(joinPaths(skillsFolder, name))),
    );

    // The removals have all been tried by now. If several failed, the first in the order of the
    // names is reported.
    return removals.find(({ isOk }) => !isOk) ?? { isOk: true, value: undefined };
  };
});

export const writeInvocationScriptInjectable = make(
  "write-ask-ai-invocation-script",
  (di) => async () => {
    const isWindows = di.inject(isWindowsInjectionToken);
    // The window works out the same path with the same helper and puts it into the skill files.
    // Both sides have to give it the same home folder and platform, or the skills would call a
    // script that is not there.
    const path = getInvocationScriptPath(di.inject(joinPathsInjectionToken), {
      homeFolder: di.inject(homeDirectoryInjectionToken),
      isWindows,
    });
    // The client path and the socket address are read anew on each call, so a later write picks up
    // a change of either.
    const script = getInvocationScript({
      isWindows,
      clientPath: await di.inject(getCliPathInjectionToken)(),
      socketAddress: di.inject(cliSocketInjectionToken).get().address,
    });
    // The mode lets everybody read and run the script, and only its owner change it.
    const written = await di.inject(writeFileAtomicallyIfChangedInjectionToken)(path, script, {
      mode: 0o755,
    });

    if (!written.isOk) {
      di.inject(logErrorInjectionToken)(
        `[ask-ai-functions] Failed to write "${path}": ${written.error.message}`,
      );
    }
  },
);

export const writeFunctionSkillsListenerInjectable = getRequestChannelListenerInjectable({
  channel: writeFunctionSkillsChannel,
  getHandler: (di) => {
    const joinPaths = di.inject(joinPathsInjectionToken);
    const logError = di.inject(logErrorInjectionToken);

    const writeInto = async (directory: string, folder: string, skills: readonly SkillFile[]) => {
      const skillsFolder = joinPaths(directory, folder);
      // Clearing has to be over before writing begins, as new skills carry the same prefix and
      // would be removed with the old ones. It also takes away skills of functions that are no
      // longer offered.
      const cleared = await di.inject(clearFunctionSkills)(skillsFolder);

      if (!cleared.isOk) {
        logError(
          `[ask-ai-functions] Failed to clear the skills of "${directory}": ${cleared.error.message}`,
        );
        return;
      }

      await Promise.all(
        skills.map(async ({ skillName, content }) => {
          const path = joinPaths(skillsFolder, skillName, "SKILL.md");
          const written = await di.inject(writeFileAtomicallyInjectionToken)(path, content);

          if (!written.isOk) {
            logError(
              `[ask-ai-functions] Failed to write the skill "${skillName}" into "${directory}": ${written.error.message}`,
            );
          }
        }),
      );
    };

    // Answers only when the script and all folders are done. The window relies on this when it
    // lets writes into one directory wait for each other.
    return async ({ directory, skillsFolders, skills }) => {
      await Promise.all([
        di.inject(writeInvocationScriptInjectable)(),
        ...skillsFolders.map((folder) => writeInto(directory, folder, skills)),
      ]);
    };
  },
});
