import {
  loadRawSharedConfigFileInjectionToken,
  loadRawSharedCredentialsFileInjectionToken,
  type RawSections,
} from "#clouds/aws/files/main/contracts.ts";
import type { Di } from "#core/container/di.ts";
import { type Result, result } from "#core/utilities/results/result.ts";

export const readBothFiles = async (di: Di) => {
  const [config, credentials] = await Promise.all([
    di.inject(loadRawSharedConfigFileInjectionToken)(),
    di.inject(loadRawSharedCredentialsFileInjectionToken)(),
  ]);

  return { config, credentials };
};

/** Takes a file that isn't there for an empty one: the user's first profile makes it. */
export const unlessMissing = (read: Result<RawSections, Error>): Result<RawSections, Error> =>
  !read.isOk && "code" in read.error && read.error.code === "ENOENT"
    ? result.ok<RawSections>(new Map())
    : read;

/** The header above a profile in the config file. */
export const getConfigHeader = (profileName: string): string =>
  profileName === "default" ? profileName : `profile ${profileName}`;
