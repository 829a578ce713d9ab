/*
 * Fills the folder of a conversation with what its tool reads: the instructions for the cluster,
 * files under other names that point to them, and the skills for the functions it may call. The
 * shared instructions in the home folder are brought up to date in the same go. The writes run
 * side by side, and a caller that awaits them can start the tool afterwards.
 */
import { writeAskAiFunctionSkillsInjectionToken } from "#core/ask-ai-functions/contracts.ts";
import { homeDirectoryInjectionToken, joinPathsInjectionToken } from "#core/basics/contracts.ts";
import type { ScopeIds } from "#core/container/alias.ts";
import { make } from "#core/container/injectable.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { clusterInjectionToken } from "#kube/clusters/contracts.ts";
import {
  writeFileAtomicallyIfChangedInjectionToken,
  writeFileAtomicallyInjectionToken,
} from "#storage/file-system/contracts.ts";
import {
  agentsInstructionsFilename,
  agentsInstructionsIndirectionContents,
  aiToolInstructionsIndirectionFilenamesInjectionToken,
} from "#workspace/ai-tools/contracts.ts";
import { getSharedInstructionsPath } from "../folders.ts";
import { getInstructions, sharedInstructions } from "../instructions.ts";

/**
 * Serves both instruction files, the shared one and that of the conversation, under one
 * notification id.
 */
export const showFailureInjectable = make(
  "show-failure-of-ask-ai-instructions",
  (di) =>
    ({ message }: Error) =>
      di.injectMany(showErrorNotificationInjectionToken)[0]?.(
        `Could not write the AI tool instructions file: ${message}`,
        { id: "orvex-instructions-write-failed" },
      ),
);

export const writeSharedAskAiInstructionsInjectable = make(
  "write-shared-ask-ai-instructions",
  (di) => async () => {
    const path = getSharedInstructionsPath(
      di.inject(joinPathsInjectionToken),
      di.inject(homeDirectoryInjectionToken),
    );
    // The text is the same for all conversations, yet this runs with each of them, hence the
    // writer that goes by whether the content has changed.
    const written = await di.inject(writeFileAtomicallyIfChangedInjectionToken)(
      path,
      sharedInstructions,
    );

    // Shown and not thrown, so the other writes go on and the tool still starts, though without
    // the shared guidance.
    if (!written.isOk) {
      di.inject(showFailureInjectable)(written.error);
    }
  },
);

/** Puts what a tool is to know of its conversation into the folder that it works in. */
export const writeAiToolContextFilesInjectable = make("write-ai-tool-context-files", (di) => {
  const joinPaths = di.inject(joinPathsInjectionToken);
  const write = di.inject(writeFileAtomicallyInjectionToken);

  return async ({
    dir,
    clusterId,
    extraSystemPrompt,
    startedBy,
  }: {
    readonly dir: string;
    readonly clusterId: string;
    readonly extraSystemPrompt?: string | undefined;
    /**
     * Handed to the writers of skills as `scopeIds`.
     */
    readonly startedBy?: ScopeIds | undefined;
  }): Promise<void> => {
    const writeInstructions = async () => {
      // A cluster that isn't found leaves the name undefined, and the instructions then speak of
      // "the current Kubernetes cluster".
      const contextName = di.inject(clusterInjectionToken, clusterId).get()?.contextName;
      const written = await write(
        joinPaths(dir, agentsInstructionsFilename),
        getInstructions({ clusterId, contextName, extraSystemPrompt }),
      );

      if (!written.isOk) {
        di.inject(showFailureInjectable)(written.error);
      }
    };

    // Nothing of it needs the rest, and the user waits for his tool.
    await Promise.all([
      di.inject(writeSharedAskAiInstructionsInjectable)(),
      writeInstructions(),
      ...di
        .inject(aiToolInstructionsIndirectionFilenamesInjectionToken)()
        .map((name) => write(joinPaths(dir, name), agentsInstructionsIndirectionContents)),
      ...di
        .injectMany(writeAskAiFunctionSkillsInjectionToken)
        .map((writeSkills) => writeSkills({ directory: dir, scopeIds: startedBy })),
    ]);
  };
});
