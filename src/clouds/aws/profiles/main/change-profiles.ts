import { forgetAwsProfileInjectionToken } from "#clouds/aws/clusters/main/contracts.ts";
import { removeAwsProfileChannel, renameAwsProfileChannel } from "#clouds/aws/contracts.ts";
import {
  changeAwsFilesInjectionToken,
  type RawSections,
  writeSharedConfigFileInjectionToken,
  writeSharedCredentialsFileInjectionToken,
} from "#clouds/aws/files/main/contracts.ts";
import { forgetUnusedSignInsInjectionToken } from "#clouds/aws/sign-in/main/contracts.ts";
import type { Di } from "#core/container/di.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { result } from "#core/utilities/results/result.ts";
import { getConfigHeader, readBothFiles, unlessMissing } from "./both-files.ts";
import { validateAwsProfileRenameInjectable } from "./new-names.ts";

/** Whether the credentials file alone has a profile, so that its keys are all there is to change. */
const hasOnlyKeys = (profileName: string, config: RawSections, credentials: RawSections) =>
  !config.has(getConfigHeader(profileName)) && credentials.has(profileName);

/**
 * Changes the config file, and only once that is done the keys: without them a profile is worth nothing. Gives an error
 * for the user.
 */
const changeBothFiles = async (
  di: Di,
  changeConfig: (sections: RawSections) => unknown,
  changeCredentials: (sections: RawSections) => unknown,
): Promise<Error | undefined> => {
  const config = await di.inject(writeSharedConfigFileInjectionToken)(changeConfig);

  if (!config.isOk) {
    return new Error(
      `Failed to write updated AWS config files: ${formatUnknownError(config.error)}. Nothing has changed`,
    );
  }

  const keys = await di.inject(writeSharedCredentialsFileInjectionToken)(changeCredentials);

  return keys.isOk
    ? undefined
    : new Error(
        `Failed to write updated AWS config files: ${formatUnknownError(keys.error)}. Only "config" has changed, "credentials" is as it was`,
      );
};

/** Ends an operation, and tells telemetry how. */
const getOutcomes = (di: Di, name: string) => {
  const tell = di.inject(tellTelemetryInjectionToken);

  return {
    succeed: () => {
      tell({ name, action: "success", userInteraction: true });

      return result.ok();
    },
    /** The message may name profiles, which is nobody's business. */
    fail: (error: string, failure: string | Error = error) => {
      tell({ name, action: "error", userInteraction: true, params: { error } });

      return result.error(typeof failure === "string" ? new Error(failure) : failure);
    },
  };
};

export const removeProfileAnswer = getRequestChannelListenerInjectable({
  channel: removeAwsProfileChannel,
  getHandler: (di) => {
    const { fail, succeed } = getOutcomes(di, "aws-profile-remove");

    const remove = async (profileName: string) => {
      const files = await readBothFiles(di);
      const config = unlessMissing(files.config);

      if (!config.isOk) {
        return fail("Failed to load AWS config file");
      }

      const credentials = unlessMissing(files.credentials);

      if (!credentials.isOk) {
        return fail("Failed to load AWS credentials file");
      }

      if (
        !config.value.has(`profile ${profileName}`) &&
        !hasOnlyKeys(profileName, config.value, credentials.value)
      ) {
        return fail(
          "Profile does not exist in the config file",
          `Profile ${profileName} does not exist in the config file`,
        );
      }

      const failure = await changeBothFiles(
        di,
        (sections) => sections.delete(`profile ${profileName}`),
        (sections) => sections.delete(profileName),
      );

      if (failure) {
        return fail("Failed to write updated AWS config files", failure);
      }

      await di.inject(forgetAwsProfileInjectionToken)(profileName);
      await di.inject(forgetUnusedSignInsInjectionToken)();

      return succeed();
    };

    return async (profileName) =>
      profileName
        ? di.inject(changeAwsFilesInjectionToken)(() => remove(profileName))
        : result.error(new Error("Profile name must be provided"));
  },
});

/** Gives a section its new name, and has all that take their credentials from it follow. */
const renameIn = (
  sections: RawSections,
  toHeader: (name: string) => string,
  profileName: string,
  newProfileName: string,
) => {
  const settings = sections.get(toHeader(profileName));
  const followers = Array.from(sections.values()).filter(
    (each) => each.get("source_profile") === profileName,
  );

  if (settings) {
    sections.delete(toHeader(profileName));
    sections.set(toHeader(newProfileName), settings);
  }

  for (const follower of followers) {
    follower.set("source_profile", newProfileName);
  }
};

export const renameProfileAnswer = getRequestChannelListenerInjectable({
  channel: renameAwsProfileChannel,
  getHandler: (di) => {
    const { fail, succeed } = getOutcomes(di, "aws-profile-rename");

    const rename = async (profileName: string, newProfileName: string) => {
      const valid = await di.inject(validateAwsProfileRenameInjectable)(newProfileName);

      if (!valid.isOk) {
        return fail("Invalid new profile name", valid.error);
      }

      const files = await readBothFiles(di);
      const config = unlessMissing(files.config);
      const credentials = unlessMissing(files.credentials);

      if (!config.isOk || !credentials.isOk) {
        return fail("Failed to load AWS config files");
      }

      const isThere =
        config.value.has(`profile ${profileName}`) ||
        hasOnlyKeys(profileName, config.value, credentials.value);

      if (!isThere) {
        return fail(
          "Profile does not exist in the config file",
          `Profile ${profileName} does not exist in the config file`,
        );
      }

      const failure = await changeBothFiles(
        di,
        (sections) => renameIn(sections, (name) => `profile ${name}`, profileName, newProfileName),
        (sections) => renameIn(sections, (name) => name, profileName, newProfileName),
      );

      if (failure) {
        return fail("Failed to write updated AWS config files", failure);
      }

      await di.inject(forgetAwsProfileInjectionToken)(profileName, newProfileName);

      return succeed();
    };

    return async ({ profileName, newProfileName }) => {
      if (!profileName || !newProfileName) {
        return result.error(new Error("Both profileName and newProfileName must be provided"));
      }

      return profileName === newProfileName
        ? result.ok()
        : di.inject(changeAwsFilesInjectionToken)(() => rename(profileName, newProfileName));
    };
  },
});
