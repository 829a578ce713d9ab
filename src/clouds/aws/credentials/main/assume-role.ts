/*
 * Trades the credentials of one profile for the temporary ones of a role, and keeps these under
 * the name of the profile that has the role. The request is signed for the source profile, while
 * the external ID and the duration come from the settings of the profile that wants the role. A
 * failed import or request comes back as an error result.
 */
import type { RoleCredentials } from "#clouds/aws/contracts.ts";
import {
  getKeysOfProfile,
  loadAwsSharedConfigFilesInjectionToken,
} from "#clouds/aws/files/main/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import { withTryForFormalError } from "#core/utilities/results/try-for-result.ts";
import { unwrapResultOrUndefined } from "#core/utilities/results/unwrap-result.ts";
import {
  assumeAwsRoleInjectionToken,
  getAwsClientOptionsInjectionToken,
  persistAwsCredentialsInjectionToken,
} from "./contracts.ts";

export const assumeAwsRoleInjectable = provide(assumeAwsRoleInjectionToken, (di) =>
  withTryForFormalError(
    async ({ profileName, sourceProfileName, roleArn, sessionName, mfa }) => {
      const { AssumeRoleCommand, STSClient } = await import("@aws-sdk/client-sts");
      const files = await di.inject(loadAwsSharedConfigFilesInjectionToken)();
      const settings = unwrapResultOrUndefined(files)?.configFile[profileName];
      const keys = files.isOk && getKeysOfProfile(sourceProfileName, files.value);
      // Keys that stand in the source profile replace what the client options would look up. When
      // "work" has keys, a role and itself as the source, the options would ask for kept
      // credentials, which only this call can bring.
      const client = new STSClient({
        ...(await di.inject(getAwsClientOptionsInjectionToken)(sourceProfileName)),
        ...(keys && { credentials: keys }),
      });

      // A duration of "3600" is sent as 3600. A missing one or "abc" becomes NaN and then
      // undefined, so that AWS decides.
      const { Credentials } = await client.send(
        new AssumeRoleCommand({
          RoleArn: roleArn,
          RoleSessionName: sessionName,
          // Without it, the owner of a role in another account may refuse.
          ExternalId: settings?.external_id,
          DurationSeconds: Number(settings?.duration_seconds) || undefined,
          SerialNumber: mfa?.serialNumber,
          TokenCode: mfa?.tokenCode,
        }),
      );

      const credentials: RoleCredentials = {
        accessKeyId: Credentials?.AccessKeyId ?? "",
        secretAccessKey: Credentials?.SecretAccessKey ?? "",
        sessionToken: Credentials?.SessionToken ?? "",
        expiration: Credentials?.Expiration?.getTime() ?? 0,
      };
      // Kept before the result goes out, so a caller that sees success can look the credentials up
      // at once.
      const persist = await di.inject(persistAwsCredentialsInjectionToken);
      persist(profileName, credentials);

      return credentials;
    },
    (error) => error as Error,
  ),
);
