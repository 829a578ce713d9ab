import {
  DEFAULT_MAX_OUTPUT_BYTES,
  getTruncationNote,
  type McpTool,
  type McpToolResult,
} from "../contracts.ts";

const isContinuationByte = (byte = 0) => (byte & 0b1100_0000) === 0b1000_0000;

/** The text in so many bytes at most, and no character in part. */
export const truncateAtUtf8Boundary = (bytes: Buffer, limit: number): string => {
  let end = Math.min(Math.max(0, limit), bytes.length);

  while (end > 0 && isContinuationByte(bytes[end])) {
    end -= 1;
  }

  return bytes.toString("utf8", 0, end);
};

/** Cuts the texts that are too long for the model that reads them, and tells it how to ask for less. */
export const truncateResult = (
  result: McpToolResult,
  {
    maxOutputBytes = DEFAULT_MAX_OUTPUT_BYTES,
    truncationHint = "Narrow your query to reduce output size.",
  }: Pick<McpTool, "maxOutputBytes" | "truncationHint">,
): McpToolResult => {
  if (maxOutputBytes <= 0) {
    return result;
  }

  return {
    ...result,
    content: result.content.map((item) => {
      if (item.type !== "text" || Buffer.byteLength(item.text) <= maxOutputBytes) {
        return item;
      }

      const bytes = Buffer.from(item.text);
      const note = getTruncationNote(bytes.length, maxOutputBytes, truncationHint);
      const kept = truncateAtUtf8Boundary(bytes, maxOutputBytes - Buffer.byteLength(note));

      return { type: "text", text: kept + note };
    }),
  };
};
