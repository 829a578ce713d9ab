import { getRequestChannel } from "#core/messaging/contracts.ts";

export type SkillFile = { readonly skillName: string; readonly content: string };

/** Puts all skills of a conversation in the place of those that were written before, in one go. */
export const writeFunctionSkillsChannel = getRequestChannel<{
  readonly directory: string;
  /** Relative to the directory. */
  readonly skillsFolders: readonly string[];
  readonly skills: readonly SkillFile[];
}>("write-ask-ai-function-skills");
