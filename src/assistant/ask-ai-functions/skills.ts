import type { AskAiFunction } from "#core/ask-ai-functions/contracts.ts";
import { shellQuote } from "#core/utilities/shells/shell-quoting.ts";
import { hashText } from "#core/utilities/texts/hash.ts";

/** The folders of skills that begin so are ours to write and to remove. */
export const functionSkillPrefix = "ostrel-function-";

/** Whom functions belong to that no extension brings. */
export const ownOwnerName = "Ostrel";

/** What AI tools take for the name of a skill. */
const longestName = 64;
const longestDescription = 1_024;

const toSlug = (text: string) =>
  text
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, "-")
    .replace(/^-|-$/g, "");

const shorten = (name: string) =>
  name.length > longestName
    ? `${name.slice(0, longestName - 9)}-${hashText(name).toString(16).padStart(8, "0")}`
    : name;

/** Names all functions of a conversation at once, each in its own way. */
export const nameSkills = (
  functions: readonly { readonly kind: string; readonly ownerName?: string | undefined }[],
): readonly string[] => {
  const taken = new Set<string>();

  return functions.map(({ kind, ownerName }) => {
    const base = `${functionSkillPrefix}${[ownerName, kind]
      .filter((part) => part !== undefined)
      .map(toSlug)
      .join("-")}`;
    let name = shorten(base);

    for (let number = 2; taken.has(name); number += 1) {
      name = shorten(`${base}-${number}`);
    }

    taken.add(name);

    return name;
  });
};

export type FunctionSkill = {
  readonly skillName: string;
  readonly functionId: string;
  readonly ownerName: string;
  readonly declaration: Pick<
    AskAiFunction,
    "kind" | "description" | "inputDescription" | "outputDescription"
  >;
  readonly scriptPath: string;
  readonly conversationId: string;
};

/** All that an AI tool learns of a function. */
export const getSkillFile = ({
  skillName,
  functionId,
  ownerName,
  declaration: { kind, description, inputDescription, outputDescription },
  scriptPath,
  conversationId,
}: FunctionSkill): string => `---
name: ${skillName}
description: ${JSON.stringify(description.slice(0, longestDescription))}
---

# ${kind}

A function of ${ownerName}, in the application that this conversation runs in.

${description.trim()}

Input, one JSON object: ${inputDescription.trim()}

Output: ${outputDescription.trim()}

## How to call it

    ${[scriptPath, functionId, conversationId].map(shellQuote).join(" ")} '{ … }'

The last argument is the input as JSON. With \`-\` in its place, the input is read from standard input. The output is written as JSON. A call that fails exits with 1, and says why on standard error.
`;
