import {
  createIamRoleAwsProfileChannel,
  createIamUserAwsProfileChannel,
  createSsoAwsProfileChannel,
  refreshSessionTokenChannel,
} from "#clouds/aws/contracts.ts";
import {
  assumeAwsRoleInjectionToken,
  clearAwsCredentialsInjectionToken,
  defaultRoleSessionName,
  getAwsClientOptionsInjectionToken,
} from "#clouds/aws/credentials/main/contracts.ts";
import {
  changeAwsFilesInjectionToken,
  type RawSections,
  writeSharedConfigFileInjectionToken,
  writeSharedCredentialsFileInjectionToken,
} from "#clouds/aws/files/main/contracts.ts";
import { toMfaFailure } from "#clouds/aws/sign-in/main/contracts.ts";
import type { Di } from "#core/container/di.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { result } from "#core/utilities/results/result.ts";
import { withTryForFormalError } from "#core/utilities/results/try-for-result.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { getConfigHeader, readBothFiles, unlessMissing } from "./both-files.ts";

type Settings = Readonly<Record<string, string | undefined>>;

const toSection = (settings: Settings) =>
  new Map(
    Object.entries(settings).flatMap(([key, value]) => (value ? [[key, value] as const] : [])),
  );

/** Throws where a file has a profile already. What an attempt that failed has left says nothing yet. */
const checkIsNew = (sections: RawSections, header: string, file: string) => {
  if (sections.get(header)?.size) {
    const profileName = header.replace(/^profile /, "");

    throw new Error(`Profile ${profileName} already exists in the AWS ${file} file`);
  }
};

const addToConfig = async (di: Di, profileName: string, settings: Settings) =>
  di.inject(writeSharedConfigFileInjectionToken)((config) => {
    checkIsNew(config, `profile ${profileName}`, "config");
    config.set(`profile ${profileName}`, toSection(settings));
  });

export const createSsoProfileAnswer = getRequestChannelListenerInjectable({
  channel: createSsoAwsProfileChannel,
  getHandler: (di) =>
    withTryForFormalError(
      ({ profileName, ssoRegion, startUrl, ssoAccountId, ssoRoleName }) =>
        di.inject(changeAwsFilesInjectionToken)(async () => {
          const settings = {
            sso_start_url: startUrl,
            sso_region: ssoRegion,
            sso_account_id: ssoAccountId,
            sso_role_name: ssoRoleName,
            region: ssoRegion,
          };

          return unwrapResult(await addToConfig(di, profileName, settings));
        }),
      formatUnknownError,
    ),
});

export const createIamUserProfileAnswer = getRequestChannelListenerInjectable({
  channel: createIamUserAwsProfileChannel,
  getHandler: (di) =>
    withTryForFormalError(
      async ({ accessKeyId, secretAccessKey, sessionToken }) => {
        const { GetCallerIdentityCommand, STSClient } = await import("@aws-sdk/client-sts");
        const client = new STSClient({
          ...(await di.inject(getAwsClientOptionsInjectionToken)("default")),
          credentials: { accessKeyId, secretAccessKey, ...(sessionToken && { sessionToken }) },
        });
        const { Account, Arn = "" } = await client.send(new GetCallerIdentityCommand());
        const user = Arn.slice(Arn.search(/[^/:]+$/)).replace(/[^\w-]/g, "-");
        const profileName = `${user}-${Account}`;

        return di.inject(changeAwsFilesInjectionToken)(async () => {
          const { credentials } = await readBothFiles(di);
          checkIsNew(unwrapResult(unlessMissing(credentials)), profileName, "credentials");
          unwrapResult(await addToConfig(di, profileName, {}));

          const keys = toSection({
            aws_access_key_id: accessKeyId,
            aws_secret_access_key: secretAccessKey,
            aws_session_token: sessionToken,
          });
          unwrapResult(
            await di.inject(writeSharedCredentialsFileInjectionToken)((sections) =>
              sections.set(profileName, keys),
            ),
          );

          return { profileName };
        });
      },
      (error) => error as Error,
    ),
});

export const createIamRoleProfileAnswer = getRequestChannelListenerInjectable({
  channel: createIamRoleAwsProfileChannel,
  getHandler: (di) => {
    const fail = (message: string) => result.error(new Error(message));

    /** Says what keeps the profile from being added. */
    const findObstacle = async (profileName: string, sourceProfileName: string) => {
      const { config: read, credentials: keys } = await readBothFiles(di);
      const config = unlessMissing(read);

      if (!config.isOk) {
        return `Failed to load AWS config file ${config.error}`;
      }

      const isThere =
        config.value.has(getConfigHeader(sourceProfileName)) ||
        (keys.isOk && keys.value.has(sourceProfileName));

      if (!isThere) {
        return `Profile ${sourceProfileName} does not exist in the AWS config file`;
      }

      return config.value.has(`profile ${profileName}`)
        ? `Profile ${profileName} already exists in the AWS config file`
        : undefined;
    };

    return async ({
      profileName: sourceProfileName,
      roleArn,
      sessionName = defaultRoleSessionName,
      mfa,
    }) => {
      const profileName = `assume-role-for-${sourceProfileName}`;
      const obstacle = await findObstacle(profileName, sourceProfileName);

      if (obstacle) {
        return fail(obstacle);
      }

      // AWS may take long to answer. The files are free until then, for us as for others.
      const credentials = await di.inject(assumeAwsRoleInjectionToken)({
        profileName,
        sourceProfileName,
        roleArn,
        sessionName,
        mfa,
      });

      if (!credentials.isOk) {
        const { error } = credentials;

        if (mfa) {
          di.inject(logErrorInjectionToken)(
            `Failed to add profile ${profileName} with an MFA code: ${formatUnknownError(error)}`,
          );

          return result.error({ kind: "mfa" as const, failure: toMfaFailure(error) });
        }

        return fail(
          `Failed to get credentials for profile ${sourceProfileName}: ${formatUnknownError(error)}`,
        );
      }

      const settings = {
        source_profile: sourceProfileName,
        role_arn: roleArn,
        role_session_name: sessionName,
        mfa_serial: mfa?.serialNumber,
      };

      const problem = await di.inject(changeAwsFilesInjectionToken)(async () => {
        const newObstacle = await findObstacle(profileName, sourceProfileName);

        if (newObstacle) {
          return newObstacle;
        }

        const written = await addToConfig(di, profileName, settings);

        return written.isOk
          ? undefined
          : `Failed to write AWS config file: ${formatUnknownError(written.error)}`;
      });

      if (problem) {
        // A profile of this name that somebody else has added may be for another role.
        (await di.inject(clearAwsCredentialsInjectionToken))(profileName);

        return fail(problem);
      }

      return result.ok({ profileName, credentials: credentials.value });
    };
  },
});

/** Changes keys where they stand, which may be either file. */
export const refreshSessionTokenAnswer = getRequestChannelListenerInjectable({
  channel: refreshSessionTokenChannel,
  getHandler: (di) =>
    withTryForFormalError(
      ({ profileName, sessionToken, accessKeyId, secretAccessKey }) =>
        di.inject(changeAwsFilesInjectionToken)(async () => {
          const files = await readBothFiles(di);
          const config = unwrapResult(unlessMissing(files.config));
          const credentials = unwrapResult(unlessMissing(files.credentials));
          const inConfig = config.get(getConfigHeader(profileName));
          const isInConfig = !credentials.has(profileName) && inConfig?.has("aws_access_key_id");
          const keys = toSection({
            aws_access_key_id: accessKeyId,
            aws_secret_access_key: secretAccessKey,
            aws_session_token: sessionToken,
          });
          const write = isInConfig
            ? di.inject(writeSharedConfigFileInjectionToken)
            : di.inject(writeSharedCredentialsFileInjectionToken);

          return unwrapResult(
            await write((sections) => {
              const header = isInConfig ? getConfigHeader(profileName) : profileName;
              const settings = getOrInsertWith(sections, header, () => new Map());

              for (const [key, value] of keys) {
                settings.set(key, value);
              }
            }),
          );
        }),
      (error) => error as Error,
    ),
});
