/*
 * Renews the credentials of a profile together with those that it builds on. The chain of source
 * profiles is cut down to the ones that need new credentials, which are then renewed from the far
 * end towards the profile asked for, by a kept sign-in or by assuming a role. The first failure
 * ends the work, and what was renewed before it stays. The listener for MFA codes runs the same
 * renewal with a code and sorts its failure into a kind.
 */
import { assumeAwsRoleWithMfaChannel } from "#clouds/aws/contracts.ts";
import {
  assumeAwsRoleInjectionToken,
  awsCredentialsInjectionToken,
  defaultRoleSessionName,
} from "#clouds/aws/credentials/main/contracts.ts";
import {
  getAssumeRoleMfaSerial,
  getKeysOfProfile,
  getSourceChain,
  isAssumeRoleProfile,
  isSSOProfile,
  loadAwsSharedConfigFilesInjectionToken,
} from "#clouds/aws/files/main/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import { withTryForFormalError } from "#core/utilities/results/try-for-result.ts";
import { unwrapResult } from "#core/utilities/results/unwrap-result.ts";
import { MfaRequiredError, renewAwsCredentialsInjectionToken, toMfaFailure } from "./contracts.ts";
import { useKeptSignInInjectable } from "./kept-sign-ins.ts";

export const renewAwsCredentialsInjectable = provide(renewAwsCredentialsInjectionToken, (di) =>
  withTryForFormalError(
    async (profileName: string, tokenCode?: string) => {
      const files = unwrapResult(await di.inject(loadAwsSharedConfigFilesInjectionToken)());
      const kept = await di.inject(awsCredentialsInjectionToken);
      // A code works only once, so it is cleared after the first role that takes it.
      let unusedCode = tokenCode;

      // The profile asked for is renewed even if its credentials still hold; a source is renewed
      // only if it has no keys in the files and its kept credentials have expired or don't exist.
      // A profile that neither signs in nor assumes a role is left out, and with an empty list the
      // renewal succeeds without doing anything.
      const stale = getSourceChain(profileName, files).filter(
        (name) =>
          (isSSOProfile(name, files) || isAssumeRoleProfile(name, files)) &&
          (name === profileName ||
            (!getKeysOfProfile(name, files) && (kept.get(name)?.expiration ?? 0) <= Date.now())),
      );

      // Each takes the credentials of the next.
      for (const name of stale.reverse()) {
        const settings = files.configFile[name];

        // In this list, a profile without a role to assume is one that signs in by SSO.
        if (!settings?.role_arn) {
          await di.inject(useKeptSignInInjectable)(name);
          continue;
        }

        const serialNumber = getAssumeRoleMfaSerial(name, files);

        // Stops before AWS is asked, also where an earlier role of the chain has used up the code.
        if (serialNumber && !unusedCode) {
          throw new MfaRequiredError(name);
        }

        unwrapResult(
          await di.inject(assumeAwsRoleInjectionToken)({
            profileName: name,
            sourceProfileName: settings.source_profile ?? "",
            roleArn: settings.role_arn,
            sessionName: settings.role_session_name || defaultRoleSessionName,
            mfa: serialNumber && unusedCode ? { serialNumber, tokenCode: unusedCode } : undefined,
          }),
        );
        // A role without a device leaves the code for the next one.
        unusedCode = serialNumber ? undefined : unusedCode;
      }

      return undefined;
    },
    (error) => error as Error,
  ),
);

export const assumeRoleWithMfaAnswer = getRequestChannelListenerInjectable({
  channel: assumeAwsRoleWithMfaChannel,
  getHandler:
    (di) =>
    async ({ profileName, tokenCode }) => {
      const renewed = await di.inject(renewAwsCredentialsInjectionToken)(profileName, tokenCode);

      return renewed.isOk ? renewed : result.error(toMfaFailure(renewed.error));
    },
});
