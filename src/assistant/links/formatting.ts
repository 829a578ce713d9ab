/*
 * Turns link directives into the Markdown text that tells a model how to write links: one general
 * demand, then a section for each kind with its pattern and examples.
 */
import type { LinkDirective } from "./contracts.ts";

const toExample = ({ input, output }: LinkDirective["examples"][number]) =>
  `\nInput phrase: "${input}"\nCorrect output: ${output}\n`;

const toSection = ({ kind, title, description, examples }: LinkDirective) =>
  `
### ${title}

${description}

**Format Pattern:** \`[Link Text](${kind}://...)\`

**Examples - Study these carefully:**
${examples.map(toExample).join("\n")}

**Remember:** Every time you mention these items by name, they MUST be formatted as links using the ${kind}:// protocol.
`;

/** The rules for links in answers, or nothing while there are no kinds of them. */
export const getLinkFormattingText = (directives: readonly LinkDirective[]): string | undefined =>
  directives.length === 0
    ? undefined
    : `## MANDATORY: Clickable Links in Responses

You MUST format specific items as clickable markdown links according to these rules. This is NOT optional.

**Critical:** Do NOT use backticks, plain text, or any other formatting for these items. ONLY use the markdown link format shown below.

${directives.map(toSection).join("\n\n")}`;
