import type { LogLine } from "./contracts.ts";

type Source = Pick<LogLine, "podName" | "containerName">;

/** Only what a node itself says has none, such as that it can't find a log. */
const timeAtStart = /^\d{4}-\d\d-\d\dT\S+/;

/** In letters. What has no end by then goes on as another line. */
const longestLine = 1_000_000;

/**
 * Makes lines of what a container's log gives piece by piece, each line after its time. `end` gives a last
 * line that has no end yet.
 */
export const createLineParser = (source: Source) => {
  const unfinished: string[] = [];
  let unfinishedLength = 0;
  let previous: LogLine["timestamp"] | undefined;
  let ordinal = 0;
  let prefix = "";
  let seconds = 0;

  const parseTime = (text: string) => {
    // Many lines share a second, and reading dates takes long.
    if (!prefix || !text.startsWith(prefix)) {
      prefix = text.slice(0, 19);
      seconds = Date.parse(text.replace(/\.\d+/, ""));
    }

    const [, digits = ""] = /^\.(\d{1,3})/.exec(text.slice(19)) ?? [];

    return seconds + Number(digits.padEnd(3, "0"));
  };

  const parseLine = (line: string): LogLine => {
    const [time] = timeAtStart.exec(line) ?? [];
    const text = time ?? previous?.text ?? new Date().toISOString();
    ordinal = text === previous?.text ? ordinal + 1 : 0;
    previous = text === previous?.text ? previous : { text, milliseconds: parseTime(text) };
    const end = line.endsWith("\r") ? -1 : undefined;

    const content = line.slice(time === undefined ? 0 : time.length + 1, end);

    return { timestamp: previous, ...source, content, ordinal };
  };

  const takeUnfinished = () => {
    unfinishedLength = 0;

    return unfinished.splice(0).join("");
  };

  return {
    push: (text: string): readonly LogLine[] => {
      const lines = text.split("\n");
      const rest = lines.pop() ?? "";

      if (lines.length > 0) {
        lines[0] = takeUnfinished() + lines[0];
      }

      if (rest) {
        unfinished.push(rest);
        unfinishedLength += rest.length;
      }

      if (unfinishedLength >= longestLine) {
        lines.push(takeUnfinished());
      }

      return lines.map(parseLine);
    },

    end: (): readonly LogLine[] => {
      const rest = takeUnfinished();

      return rest ? [parseLine(rest)] : [];
    },
  };
};
