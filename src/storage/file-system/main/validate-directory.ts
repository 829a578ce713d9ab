/*
 * Tells whether a path leads to a directory, with a failed stat given back as an error result.
 * Known error codes get a text of their own, others keep the system's message, and an existing
 * path of another kind is named by that kind.
 */
import { lowerFirst } from "es-toolkit";
import { implement } from "#core/shared-functions/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import { statInjectable, validateDirectoryInjectable } from "../contracts.ts";

// The texts stand behind the caller's own words.

const reasonByCode: Readonly<Record<string, string>> = {
  ENOENT: "the provided path does not exist.",
  EACCES:
    "search permissions is denied for one of the directories in the prefix of the provided path.",
  ELOOP:
    "the provided path is a sym-link which points to a chain of sym-links that is too long to resolve. Perhaps it is cyclic.",
  ENAMETOOLONG: "the pathname is too long to be used.",
  ENOTDIR: "a prefix of the provided path is not a directory.",
};

export const validateDirectoryImplementation = implement(validateDirectoryInjectable, (di) => {
  const stat = di.inject(statInjectable);

  return async (path) => {
    const stats = await stat(path);

    if (!stats.isOk) {
      const { code = "", message } = stats.error;

      return result.error(reasonByCode[code] ?? lowerFirst(message));
    }

    const { kind } = stats.value;

    if (kind === "directory") {
      return result.ok();
    }

    // A pipe gives "the provided path is a pipe and not a directory."; "unknown" would not read
    // well after the article.
    const description = kind === "unknown" ? "an unknown file type" : `a ${kind}`;

    return result.error(`the provided path is ${description} and not a directory.`);
  };
});
