import { toFileName } from "#core/utilities/texts/file-names.ts";

type JoinPaths = (...segments: readonly string[]) => string;

/** Where the tool of a conversation works. Whatever the ids are, each is the name of one folder. */
export const getConversationFolder = (
  joinPaths: JoinPaths,
  homeFolder: string,
  { clusterId, sessionId }: { readonly clusterId: string; readonly sessionId: string },
): string =>
  joinPaths(homeFolder, ".k8sostrel", "ai-tool-tabs", toFileName(clusterId), toFileName(sessionId));

export const getSharedInstructionsPath = (joinPaths: JoinPaths, homeFolder: string): string =>
  joinPaths(homeFolder, ".k8sostrel", "ask-ai-instructions", "ask-ai-instructions.md");
