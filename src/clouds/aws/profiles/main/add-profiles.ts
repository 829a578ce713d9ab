import {
  createIamRoleAwsProfileChannel,
  createIamUserAwsProfileChannel,
  createSsoAwsProfileChannel,
  refreshSessionTokenChannel,
} from "#clouds/aws/contracts.ts";
import {
  assumeAwsRoleInjectionToken,
  defaultRoleSessionName,
  getAwsClientOptionsInjectionToken,
} from "#clouds/aws/credentials/main/contracts.ts";
import {
  changeAwsFilesInjectionToken,
  loadRawSharedConfigFileInjectionToken,
  loadRawSharedCredentialsFileInjectionToken,
  writeSharedConfigFileInjectionToken,
  writeSharedCredentialsFileInjectionToken,
} from "#clouds/aws/files/main/contracts.ts";
import { toMfaFailure } from "#clouds/aws/sign-in/main/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { result } from "#core/utilities/results/result.ts";
import { withTryForFormalError } from "#core/utilities/results/try-for-result.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { formatConnectionError } from "#settings/proxies/contracts.ts";
import { getConfigHeader, readBothFiles, unlessMissing } from "./both-files.ts";

type Settings = Readonly<Record<string, string | undefined>>;

const toSection = (settings: Settings) =>
  new Map(
    Object.entries(settings).flatMap(([key, value]) => (value ? [[key, value] as const] : [])),
  );

/** Adds a profile to the config file, which it may be the first in. Throws where there is one of that name. */
export const addToConfigInjectable = make(
  "add-aws-profile-to-config",
  (di) =>
    async (profileName: string, settings: Settings): Promise<void> => {
      const config = unwrapResult(
        unlessMissing(await di.inject(loadRawSharedConfigFileInjectionToken)()),
      );

      if (config.has(`profile ${profileName}`)) {
        throw new Error(`Profile ${profileName} already exists in the AWS config file`);
      }

      config.set(`profile ${profileName}`, toSection(settings));
      unwrapResult(await di.inject(writeSharedConfigFileInjectionToken)(config));
    },
);

export const createSsoProfileAnswer = getRequestChannelListenerInjectable({
  channel: createSsoAwsProfileChannel,
  getHandler: (di) =>
    withTryForFormalError(
      ({ profileName, ssoRegion, startUrl, ssoAccountId, ssoRoleName }) =>
        di.inject(changeAwsFilesInjectionToken)(async () => {
          await di.inject(addToConfigInjectable)(profileName, {
            sso_start_url: startUrl,
            sso_region: ssoRegion,
            sso_account_id: ssoAccountId,
            sso_role_name: ssoRoleName,
            region: ssoRegion,
          });

          return undefined;
        }),
      formatConnectionError,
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
          const credentials = unwrapResult(
            unlessMissing(await di.inject(loadRawSharedCredentialsFileInjectionToken)()),
          );

          if (credentials.has(profileName)) {
            throw new Error(`Profile ${profileName} already exists in the AWS credentials file`);
          }

          credentials.set(
            profileName,
            toSection({
              aws_access_key_id: accessKeyId,
              aws_secret_access_key: secretAccessKey,
              aws_session_token: sessionToken,
            }),
          );
          await di.inject(addToConfigInjectable)(profileName, {});
          unwrapResult(await di.inject(writeSharedCredentialsFileInjectionToken)(credentials));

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

    return ({
      profileName: sourceProfileName,
      roleArn,
      sessionName = defaultRoleSessionName,
      mfa,
    }) =>
      di.inject(changeAwsFilesInjectionToken)(async () => {
        const { config: read, credentials: keys } = await readBothFiles(di);
        const config = unlessMissing(read);

        if (!config.isOk) {
          return fail(`Failed to load AWS config file ${config.error}`);
        }

        const isThere =
          config.value.has(getConfigHeader(sourceProfileName)) ||
          (keys.isOk && keys.value.has(sourceProfileName));

        if (!isThere) {
          return fail(`Profile ${sourceProfileName} does not exist in the AWS config file`);
        }

        const profileName = `assume-role-for-${sourceProfileName}`;

        if (config.value.has(`profile ${profileName}`)) {
          return fail(`Profile ${profileName} already exists in the AWS config file`);
        }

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
              `Failed to add profile ${profileName} with an MFA code: ${formatConnectionError(error)}`,
            );

            return result.error({ kind: "mfa" as const, failure: toMfaFailure(error) });
          }

          return fail(
            `Failed to get credentials for profile ${sourceProfileName}: ${formatConnectionError(error)}`,
          );
        }

        config.value.set(
          `profile ${profileName}`,
          toSection({
            source_profile: sourceProfileName,
            role_arn: roleArn,
            role_session_name: sessionName,
            mfa_serial: mfa?.serialNumber,
          }),
        );
        const written = await di.inject(writeSharedConfigFileInjectionToken)(config.value);

        return written.isOk
          ? result.ok({ profileName, credentials: credentials.value })
          : fail(`Failed to write AWS config file: ${formatConnectionError(written.error)}`);
      });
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
          const keys =
            (isInConfig && inConfig) || getOrInsertWith(credentials, profileName, () => new Map());

          for (const [key, value] of toSection({
            aws_access_key_id: accessKeyId,
            aws_secret_access_key: secretAccessKey,
            aws_session_token: sessionToken,
          })) {
            keys.set(key, value);
          }

          unwrapResult(
            isInConfig
              ? await di.inject(writeSharedConfigFileInjectionToken)(config)
              : await di.inject(writeSharedCredentialsFileInjectionToken)(credentials),
          );

          return undefined;
        }),
      (error) => error as Error,
    ),
});
