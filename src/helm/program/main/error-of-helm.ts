import type { ExecFileError } from "#storage/child-processes/contracts.ts";

/** What helm tells only when it runs with "--debug", while its error names no reason. */
const keptResources = /\[debug\] uninstall: Failed to delete release: \[(.*)\]$/m;

/** The reason of a failure, from "WARNING: …\nError: release: not found\nhelm.go:86: …". */
export const getErrorOfHelm = ({
  stderr,
  message,
}: Pick<ExecFileError, "stderr" | "message">): string => {
  if (!stderr) {
    return message.trim();
  }

  const error = stderr.replace(/^.*?^Error: /ms, "").replace(/^helm\.go:\d+: .*/ms, "");
  const reason = keptResources.exec(stderr)?.[1];

  return reason ? `${error.trim()}\n${reason}` : error.trim();
};
