import { DEFAULT_MAX_OUTPUT_BYTES, getTruncationNote } from "#assistant/mcp-server/contracts.ts";

/** As much of a log as a client may read, from its end. The server would keep the beginning. */
export const keepNewestLines = (log: string): string => {
  const bytes = Buffer.from(log);

  if (bytes.length <= DEFAULT_MAX_OUTPUT_BYTES) {
    return log;
  }

  const note = getTruncationNote(
    bytes.length,
    DEFAULT_MAX_OUTPUT_BYTES,
    "These are the newest lines. Use --since-time with --limit-bytes for earlier ones.",
  );
  const newest = bytes.subarray(Buffer.byteLength(note) - DEFAULT_MAX_OUTPUT_BYTES);

  // The first line is there in part, or a character of it.
  return newest.toString("utf8", newest.indexOf("\n") + 1).replace(/^\uFFFD+/, "") + note;
};
