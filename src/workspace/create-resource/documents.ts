import { yaml } from "#core/utilities/parsers/yaml.ts";

/** The documents of a text as they were typed, without those that hold nothing. */
export const splitDocuments = (text: string): readonly string[] =>
  text.split(/^---(?=\s|$)/m).filter((document) => {
    const parsed = yaml.parse(document);

    return !parsed.isOk || parsed.value !== null;
  });

/** Also tells of a text that is still being typed, and can't be read yet. */
export const mayHoldSecret = (text: string): boolean =>
  /\bkind["']?\s*:\s*["']?Secret\b/.test(text);
