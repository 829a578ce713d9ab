/** Asks for the platform in a way that works in both processes. */
const pathDelimiter = () => (navigator.platform.startsWith("Win") ? ";" : ":");

/** Joins texts of the form of PATH, each folder at its first place: `unionPATHs(toolFolder, PATH)`. */
export const unionPATHs = (...paths: readonly (string | undefined)[]): string => {
  const delimiter = pathDelimiter();
  const folders = paths.flatMap((path) => path?.split(delimiter) ?? []);

  return [...new Set(folders)].filter(Boolean).join(delimiter);
};

const agentSessionVariables: ReadonlySet<string> = new Set([
  "AI_AGENT",
  "CLAUDECODE",
  "CLAUDE_CODE_BRIDGE_SESSION_ID",
  "CLAUDE_CODE_CHILD_SESSION",
  "CLAUDE_CODE_DISABLE_ALTERNATE_SCREEN",
  "CLAUDE_CODE_ENTRYPOINT",
  "CLAUDE_CODE_EXECPATH",
  "CLAUDE_CODE_MESSAGING_SOCKET",
  "CLAUDE_CODE_MESSAGING_TOKEN",
  "CLAUDE_CODE_SESSION_ID",
  "CLAUDE_EFFORT",
  "CLAUDE_PID",
  "TRACEPARENT",
]);

/** Lets programs that are started here not take themselves for a part of the session we run in. */
export const clearAgentSessionEnvVars = <Value>(
  environment: Readonly<Record<string, Value>>,
): Record<string, Value> =>
  Object.fromEntries(
    Object.entries(environment).filter(([name]) => !agentSessionVariables.has(name)),
  );
