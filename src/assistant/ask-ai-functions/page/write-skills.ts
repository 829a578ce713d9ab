/*
 * Works out which functions a conversation is offered, turns them into skill files, and has main
 * write them into the folders of the AI tools. Writes for one directory are queued, so that two of
 * them do not clear and fill the same folders at once. An autorun compares the skills of running
 * conversations with those it saw before, and asks for a new write where they differ.
 */
import { autorun, computed } from "mobx";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { askAiConversationsInjectionToken } from "#core/ask-ai/contracts.ts";
import { writeAskAiFunctionSkillsInjectionToken } from "#core/ask-ai-functions/contracts.ts";
import {
  getPredictableIdInjectionToken,
  homeDirectoryInjectionToken,
  joinPathsInjectionToken,
} from "#core/basics/contracts.ts";
import type { ScopeIds } from "#core/container/alias.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { isWindowsInjectionToken } from "#core/platform/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { aiToolSkillsDirectoriesInjectionToken } from "#workspace/ai-tools/contracts.ts";
import { writeFunctionSkillsChannel } from "../channels.ts";
import { getAskAiConversationId } from "../contracts.ts";
import { getInvocationScriptPath } from "../invocation-script.ts";
import { type FunctionSkill, getSkillFile, nameSkills, ownOwnerName } from "../skills.ts";
import {
  isOfferedToInjectable,
  offeredFunctionsInjectable,
  ownerOfScopesInjectable,
} from "./functions.ts";

type Conversation = { readonly directory: string; readonly scopeIds?: ScopeIds | undefined };

/** The functions that a conversation is offered now, as skills of its tool. Read reactively. */
export const skillsOf = make("skills-of-ask-ai-conversation", (di) => {
  const ownerOf = di.inject(ownerOfScopesInjectable);
  const isOfferedTo = di.inject(isOfferedToInjectable);
  const functions = di.inject(offeredFunctionsInjectable);
  const scriptPath = getInvocationScriptPath(di.inject(joinPathsInjectionToken), {
    homeFolder: di.inject(homeDirectoryInjectionToken),
    isWindows: di.inject(isWindowsInjectionToken),
  });

  return ({ directory, scopeIds }: Conversation): readonly FunctionSkill[] => {
    // The id depends on the directory alone, so it can be worked out without a running
    // conversation. It goes into the command of the skill file, and comes back with the call to
    // tell which conversation is asking.
    const conversationId = getAskAiConversationId(
      di.inject(getPredictableIdInjectionToken),
      directory,
    );
    // The owner comes from the scopes that were passed in, so this also works before the
    // conversation is in the list of running ones.
    const caller = { conversationId, ownerName: ownerOf(scopeIds) };
    const offered = functions
      .get()
      .filter(({ declaration }) => isOfferedTo(declaration, caller))
      .map(({ id, declaration }) => ({
        id,
        declaration,
        kind: declaration.kind,
        ownerName: ownerOf(declaration.scopeIds),
      }));
    // Names are matched by index below, so the list must not be filtered or sorted between here
    // and there. The owner is still undefined here for the application's own functions, which
    // keeps it out of their names.
    const names = nameSkills(offered);

    return offered.map(({ id, declaration, ownerName = ownOwnerName }, index) => ({
      skillName: names[index] as string,
      functionId: id,
      ownerName,
      declaration,
      scriptPath,
      conversationId,
    }));
  };
});

/** Writes into one folder wait for each other, so that the last one stays. */
export const writeAskAiFunctionSkills = getInjectable({
  id: "write-ask-ai-function-skills",
  injectionToken: writeAskAiFunctionSkillsInjectionToken,
  tags: [applicationWindowOnly],
  instantiate: (di) => {
    // The latest write for each directory. Writes for different directories do not wait for each
    // other.
    const last = new Map<string, Promise<void>>();

    const write = async (conversation: Conversation) => {
      try {
        // Worked out when the turn of this write comes, not when it was asked for. A write that
        // has waited therefore uses what is offered by then.
        const skills = di.inject(skillsOf)(conversation);

        await di.inject(requestFromChannelInjectionToken)(writeFunctionSkillsChannel, {
          directory: conversation.directory,
          skillsFolders: di.inject(aiToolSkillsDirectoriesInjectionToken)(),
          skills: skills.map((skill) => ({
            skillName: skill.skillName,
            content: getSkillFile(skill),
          })),
        });
      } catch (error) {
        // Logging the error instead of passing it on keeps the queue going: a rejected promise
        // would make the next write in the chain be skipped.
        di.inject(logErrorInjectionToken)(
          `[ask-ai-functions] Failed to write the skills of "${conversation.directory}": ${formatUnknownError(error)}`,
        );
      }
    };

    return async (conversation) => {
      const { directory } = conversation;
      // With A running, B waits for A, and C waits for B. The map then holds C, which the next one
      // would wait for.
      const writing = (last.get(directory) ?? Promise.resolve()).then(() => write(conversation));
      last.set(directory, writing);
      await writing;

      // Only the last write in the queue removes the entry. If A removed it while B was still
      // waiting, a new write would find no entry and run at the same time as B.
      if (last.get(directory) === writing) {
        last.delete(directory);
      }
    };
  },
});

/** The skills of the running conversations, by their folders. */
export const skillsOfRunningConversationsInjectable = make(
  "skills-of-running-ask-ai-conversations",
  (di) => {
    const lists = di.inject(computedInjectManyInjectionToken)(askAiConversationsInjectionToken);

    // Skills are kept as text, so that they can be compared by value although skillsOf builds new
    // objects each time. If two conversations share a directory, the later one in the lists takes
    // the place of the other.
    return computed(
      () =>
        new Map(
          lists
            .get()
            .flatMap((list) => list.get())
            .map((conversation) => [
              conversation.directory,
              { conversation, skills: JSON.stringify(di.inject(skillsOf)(conversation)) },
            ]),
        ),
    );
  },
);

/** Tells the tools of running conversations when they are offered something else. */
export const keepSkillsCurrent = getInstantInjectableBunch({
  id: "keep-ask-ai-function-skills-current",
  windows: ["application"],
  run: {
    consumptions: [writeAskAiFunctionSkillsInjectionToken],
    instantiate: (di) => () => () => {
      const current = di.inject(skillsOfRunningConversationsInjectable)();
      // Empty at first, so the first run writes nothing and only notes what is there.
      let before: ReturnType<typeof current.get> = new Map();

      // Returns the function that ends the autorun.
      return autorun(() => {
        const now = current.get();

        for (const [directory, { conversation, skills }] of now) {
          const earlier = before.get(directory);

          // A new conversation has just been given its skills.
          if (earlier && earlier.skills !== skills) {
            // Not awaited, as the autorun has to stay synchronous to track what it reads. The
            // writer logs its own failures, and where no writer is registered, nothing happens.
            void di.injectMaybe(writeAskAiFunctionSkillsInjectionToken)()?.(conversation);
          }
        }

        // Replaced as a whole, so conversations that have ended are forgotten. One that begins
        // again in the same directory counts as new.
        before = now;
      });
    },
  },
});
