/*
 * Defines the command that gives a token for one EKS cluster. Credentials are renewed first, then
 * read, then used to create the token. A failure at any step throws, so no status is given.
 */
import { getTokenStatus } from "#clouds/accounts/contracts.ts";
import { getTokenCommandInjectableBunch } from "#clouds/accounts/main/contracts.ts";
import { getAWSCredentialsInjectionToken } from "#clouds/aws/credentials/main/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { renewExpiredAwsCredentialsInjectionToken } from "./contracts.ts";
import { createEksToken } from "./eks-token.ts";

/**
 * Used for the token and for the expiration reported with it, so change both together through this
 * value: 900 seconds are 15 minutes.
 */
const lifetimeInSeconds = 900;

export const eksTokenCommand = getTokenCommandInjectableBunch({
  use: "get-eks-token <cluster-name> <region> <profile>",
  short: "Get EKS token",
  missing: ["Cluster name not specified", "Region not specified", "Profile not specified"],
  failure: "Failed to get eks token",
  getStatus:
    (di) =>
    async ([clusterName = "", region = "", profileName = ""]) => {
      // Has to come first, and may wait for the user to enter a code.
      await di.inject(renewExpiredAwsCredentialsInjectionToken)(profileName);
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
