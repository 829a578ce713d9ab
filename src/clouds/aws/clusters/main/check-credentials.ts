import {
  type AwsProfilePhase,
  awsCredentialsUpdatedChannel,
  awsProfilePhases,
  credentialsExpiredChannel,
  isTokenExpiredErrorInjectionToken,
} from "#clouds/aws/contracts.ts";
import {
  getAwsClientOptionsInjectionToken,
  getAwsPersistedCredentialsInjectionToken,
} from "#clouds/aws/credentials/main/contracts.ts";
import {
  isAssumeRoleProfile,
  isSSOProfile,
  loadAwsSharedConfigFilesInjectionToken,
} from "#clouds/aws/files/main/contracts.ts";
import {
  MfaRequiredError,
  renewAwsCredentialsInjectionToken,
} from "#clouds/aws/sign-in/main/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import { logDebugInjectionToken, logErrorInjectionToken } from "#core/logging/contracts.ts";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { result } from "#core/utilities/results/result.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { unwrapResultOrUndefined } from "#core/utilities/results/unwrap-result.ts";
import { checkAwsCredentialsInjectionToken } from "./contracts.ts";
import { getPhaseOfExpired } from "./phase-of-expired.ts";

export const askForIdentityInjectable = make("ask-for-aws-identity", (di) =>
  withTryForResult(async (profileName: string) => {
    const { GetCallerIdentityCommand, STSClient } = await import("@aws-sdk/client-sts");
    const client = new STSClient(await di.inject(getAwsClientOptionsInjectionToken)(profileName));
    const { UserId } = await client.send(new GetCallerIdentityCommand());

    return UserId;
  }),
);

/** Tells windows once of each credential that has expired. */
export const notifyOfExpiryInjectable = make("notify-of-expired-aws-credentials", (di) => {
  const sendMessage = di.inject(sendMessageToChannelInjectionToken);
  const told = new Map<string, string | undefined>();

  return (profileName: string, sessionToken: string | undefined, phase: AwsProfilePhase) => {
    if (!told.has(profileName) || told.get(profileName) !== sessionToken) {
      told.set(profileName, sessionToken);
      sendMessage(credentialsExpiredChannel, { profileName, phase });
    }
  };
});

export const checkAwsCredentialsInjectable = provide(checkAwsCredentialsInjectionToken, (di) => {
  const logError = di.inject(logErrorInjectionToken);
  const logDebug = di.inject(logDebugInjectionToken);
  const isTokenExpired = di.inject(isTokenExpiredErrorInjectionToken);
  const askForIdentity = di.inject(askForIdentityInjectable);
  const notifyOfExpiry = di.inject(notifyOfExpiryInjectable);

  const fail = (message: string, cause?: unknown) => result.error(new Error(message, { cause }));

  return async (profileName: string) => {
    const files = await di.inject(loadAwsSharedConfigFilesInjectionToken)();

    if (!files.isOk) {
      const message = `Failed to load AWS shared config files: ${files.error.message}`;
      logError(message);

      return fail(message);
    }

    const getKept = await di.inject(getAwsPersistedCredentialsInjectionToken);
    const readSessionToken = () => unwrapResultOrUndefined(getKept(profileName))?.sessionToken;
    const sessionToken = readSessionToken();
    const identity = await askForIdentity(profileName);

    if (identity.isOk) {
      return identity.value ? result.ok(identity.value) : fail("Invalid credentials");
    }

    if (!isTokenExpired(identity.error)) {
      const reason = formatUnknownError(identity.error);
      logError(`Failed to check credentials for profile ${profileName}`, identity.error);

      return fail(`Failed to check credentials for profile ${profileName}: ${reason}`);
    }

    const isSSO = isSSOProfile(profileName, files.value);
    let failure: Error | undefined;

    if (isSSO || isAssumeRoleProfile(profileName, files.value)) {
      const renewed = await di.inject(renewAwsCredentialsInjectionToken)(profileName);

      if (renewed.isOk) {
        const renewedIdentity = await askForIdentity(profileName);

        if (renewedIdentity.isOk && renewedIdentity.value) {
          di.inject(sendMessageToChannelInjectionToken)(awsCredentialsUpdatedChannel, profileName);

          return result.ok(renewedIdentity.value);
        }

        if (!renewedIdentity.isOk && !isTokenExpired(renewedIdentity.error)) {
          return fail(
            `Failed to check refreshed credentials for profile ${profileName}: ${formatUnknownError(renewedIdentity.error)}`,
          );
        }
      } else if (renewed.error instanceof MfaRequiredError) {
        if (sessionToken) {
          notifyOfExpiry(profileName, sessionToken, awsProfilePhases.codeNeeded);
        }

        return renewed;
      } else {
        failure = renewed.error;
        logDebug(`Failed to renew credentials for profile ${profileName}`, renewed.error);
      }
    }

    if (!isSSO || sessionToken) {
      notifyOfExpiry(profileName, readSessionToken(), getPhaseOfExpired(profileName, files.value));
    }

    return fail("ExpiredTokenException", failure);
  };
});
