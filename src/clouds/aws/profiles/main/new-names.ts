import { z } from "zod";
import { make } from "#core/container/injectable.ts";
import { type Result, result } from "#core/utilities/results/result.ts";
import { readBothFiles, unlessMissing } from "./both-files.ts";

const profileName = z
  .string()
  .min(1, "Name must be at least 1 characters long")
  .regex(/^[\w-]+$/, "Allowed characters: a-z, A-Z, 0-9, _, -");

/** Says of a name what keeps a profile from getting it. */
export const validateAwsProfileRenameInjectable = make(
  "validate-aws-profile-rename",
  (di) =>
    async (name: string): Promise<Result<undefined, Error>> => {
      const valid = profileName.safeParse(name);

      if (!valid.success) {
        return result.error(new Error(valid.error.issues.map(({ message }) => message).join(". ")));
      }

      const { config, credentials } = await readBothFiles(di);
      const sections = unlessMissing(config);

      if (!sections.isOk) {
        return result.error(new Error("Failed to load AWS config file"));
      }

      // Keys that stand under the name alone would be lost.
      return sections.value.has(`profile ${name}`) ||
        (credentials.isOk && credentials.value.has(name))
        ? result.error(new Error(`Profile with name "${name}" already exists`))
        : result.ok();
    },
);
