import type { LogLine } from "./contracts.ts";

/** Finds a line again after others have come before it, or gone. */
export type LogLineIdentifier = Omit<LogLine, "content">;

export const createLogLineIdentifier = ({
  timestamp,
  podName,
  containerName,
  ordinal,
}: LogLine): LogLineIdentifier => ({ timestamp, podName, containerName, ordinal });

/** The key of a line in lists of elements. */
export const getLogLineKey = ({
  timestamp,
  podName,
  containerName,
  ordinal,
}: LogLineIdentifier): string => `${timestamp.text}-${containerName}-${podName}-${ordinal}`;

/** -1 for a line that is no longer there. */
export const findLogLineIndexByIdentifier = (
  lines: readonly LogLine[],
  identifier: LogLineIdentifier,
): number => {
  const { milliseconds } = identifier.timestamp;
  const key = getLogLineKey(identifier);
  let start = 0;
  let end = lines.length;

  while (start < end) {
    const middle = (start + end) >> 1;

    if ((lines[middle] as LogLine).timestamp.milliseconds < milliseconds) {
      start = middle + 1;
    } else {
      end = middle;
    }
  }

  const isIt = (line: LogLine) =>
    line.timestamp.milliseconds === milliseconds && getLogLineKey(line) === key;

  for (let index = start; lines[index]?.timestamp.milliseconds === milliseconds; index += 1) {
    if (isIt(lines[index] as LogLine)) {
      return index;
    }
  }

  // A container may tell of two instants in the wrong order.
  return lines.findIndex(isIt);
};
