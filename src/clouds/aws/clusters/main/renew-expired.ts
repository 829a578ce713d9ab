/*
 * Makes sure that the temporary credentials of a profile hold before they are used, and throws
 * where only the user can help. It has them checked first. If that calls for a device's code, it
 * sends a message and then watches the kept credentials, which change once a code has been
 * accepted.
 */
import { when } from "mobx";
import {
  awsProfilePhases,
  credentialsExpiredChannel,
  isTokenExpiredErrorInjectionToken,
} from "#clouds/aws/contracts.ts";
import { awsCredentialsInjectionToken } from "#clouds/aws/credentials/main/contracts.ts";
import {
  isAssumeRoleProfile,
  isSSOProfile,
  loadAwsSharedConfigFilesInjectionToken,
} from "#clouds/aws/files/main/contracts.ts";
import { MfaRequiredError } from "#clouds/aws/sign-in/main/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
import {
  checkAwsCredentialsInjectionToken,
  renewExpiredAwsCredentialsInjectionToken,
} from "./contracts.ts";

const timeToEnterCode = 60_000;

export const renewExpiredAwsCredentialsInjectable = provide(
  renewExpiredAwsCredentialsInjectionToken,
  (di) =>
    async (profileName: string): Promise<void> => {
      const files = await di.inject(loadAwsSharedConfigFilesInjectionToken)();
      const kept = await di.inject(awsCredentialsInjectionToken);
      // Missing credentials count as expired in 1970. The wait below evaluates this again whenever
      // the entry changes.
      const isGood = () => (kept.get(profileName)?.expiration ?? 0) > Date.now();

      // Profiles with lasting keys and unreadable files are no matter for renewal, so the caller
      // goes on with them.
      if (
        !files.isOk ||
        isGood() ||
        !(isSSOProfile(profileName, files.value) || isAssumeRoleProfile(profileName, files.value))
      ) {
        return;
      }

      const checked = await di.inject(checkAwsCredentialsInjectionToken)(profileName);

      if (checked.isOk) {
        return;
      }

      if (checked.error instanceof MfaRequiredError) {
        di.inject(sendMessageToChannelInjectionToken)(credentialsExpiredChannel, {
          profileName,
          phase: awsProfilePhases.codeNeeded,
        });

        try {
          // The await matters: without it, the rejection after 60 seconds would bypass the catch
          // and hide the message below.
          return await when(isGood, { timeout: timeToEnterCode });
        } catch {
          // Nobody has entered it.
        }
      } else if (!di.inject(isTokenExpiredErrorInjectionToken)(checked.error)) {
        throw checked.error;
      }

      throw new Error(`The credentials of the profile ${profileName} have expired: sign in again`);
    },
);
