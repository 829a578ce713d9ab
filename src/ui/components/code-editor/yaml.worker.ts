import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { yaml } from "#core/utilities/parsers/yaml.ts";

// A large text takes longer to check than a user waits for a letter that he types.

addEventListener("message", ({ data: { id, text } }) => {
  const result = yaml.parseAll(text);

  postMessage({ id, error: result.isOk ? undefined : formatUnknownError(result.error) });
});
