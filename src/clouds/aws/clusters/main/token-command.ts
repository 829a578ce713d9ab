import { when } from "mobx";
import { getTokenStatus } from "#clouds/accounts/contracts.ts";
import { getTokenCommandInjectableBunch } from "#clouds/accounts/main/contracts.ts";
import { credentialsExpiredChannel } from "#clouds/aws/contracts.ts";
import {
  awsCredentialsInjectionToken,
  getAWSCredentialsInjectionToken,
} from "#clouds/aws/credentials/main/contracts.ts";
import {
  isAssumeRoleProfile,
  isSSOProfile,
  loadAwsSharedConfigFilesInjectionToken,
} from "#clouds/aws/files/main/contracts.ts";
import { MfaRequiredError } from "#clouds/aws/sign-in/main/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { checkAwsCredentialsInjectionToken } from "./contracts.ts";
import { createEksToken } from "./eks-token.ts";

const lifetimeInSeconds = 900;
const timeToEnterCode = 60_000;

/** Renews what has expired. All commands that need the code of one device wait for it together. */
export const renewExpiredCredentialsInjectable = make(
  "renew-expired-aws-credentials",
  (di) =>
    async (profileName: string): Promise<void> => {
      const files = await di.inject(loadAwsSharedConfigFilesInjectionToken)();
      const kept = await di.inject(awsCredentialsInjectionToken);
      const isGood = () => (kept.get(profileName)?.expiration ?? 0) > Date.now();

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
          needsCode: true,
        });

        try {
          return await when(isGood, { timeout: timeToEnterCode });
        } catch {
          // Nobody has entered it.
        }
      }

      throw new Error(`The credentials of the profile ${profileName} have expired: sign in again`);
    },
);

export const eksTokenCommand = getTokenCommandInjectableBunch({
  use: "get-eks-token <cluster-name> <region> <profile>",
  short: "Get EKS token",
  missing: ["Cluster name not specified", "Region not specified", "Profile not specified"],
  failure: "Failed to get eks token",
  getStatus:
    (di) =>
    async ([clusterName = "", region = "", profileName = ""]) => {
      await di.inject(renewExpiredCredentialsInjectable)(profileName);
      const credentials = await di.inject(getAWSCredentialsInjectionToken)(profileName);

      if (!credentials.isOk) {
        throw new Error(
          `Failed to get credentials for the specified profile ${profileName}, error: ${formatUnknownError(credentials.error)}`,
        );
      }

      const token = await createEksToken({
        credentials: credentials.value,
        region,
        clusterName,
        lifetimeInSeconds,
      });

      return getTokenStatus(token, new Date(Date.now() + lifetimeInSeconds * 1000));
    },
});
