const fence = /^ {0,3}(`{3,}|~{3,})/;
const listItem = /^ {0,3}(?:[-*+]|\d{1,9}[.)])\s/;

/**
 * The parts of a Markdown text that read the same each by itself. While a text grows, all but the last stay as they
 * are.
 */
export const splitIntoBlocks = (text: string): readonly string[] => {
  const blocks: string[] = [];
  let lines: string[] = [];
  let openFence: string | undefined;
  let isAfterBlank = false;
  let isList = false;

  for (const line of text.split("\n")) {
    const [, marks = ""] = fence.exec(line) ?? [];
    const isBlank = line.trim() === "";
    const goesOn = /^\s/.test(line) || (isList && listItem.test(line));

    if (!openFence && isAfterBlank && !isBlank && !goesOn) {
      blocks.push(lines.join("\n"));
      lines = [];
    }

    if (lines.length === 0) {
      isList = listItem.test(line);
    }

    if (openFence) {
      if (marks.startsWith(openFence) && line.trim() === marks) {
        openFence = undefined;
      }
    } else if (marks) {
      openFence = marks;
    }

    lines.push(line);
    isAfterBlank = isBlank;
  }

  return lines.length > 0 ? [...blocks, lines.join("\n")] : blocks;
};
