import { renewExpiredAwsCredentialsInjectionToken } from "#clouds/aws/clusters/main/contracts.ts";
import {
  clearRoleCredentialsChannel,
  getResolvedAwsCredentialsChannel,
  renameRoleCredentialsChannel,
} from "#clouds/aws/contracts.ts";
import {
  clearAwsCredentialsInjectionToken,
  getAwsClientOptionsInjectionToken,
  renameAwsCredentialsInjectionToken,
} from "#clouds/aws/credentials/main/contracts.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { withTryForFormalError } from "#core/utilities/results/try-for-result.ts";

export const renameRoleCredentialsAnswer = getRequestChannelListenerInjectable({
  channel: renameRoleCredentialsChannel,
  getHandler: (di) => di.inject(renameAwsCredentialsInjectionToken),
});

export const clearRoleCredentialsAnswer = getRequestChannelListenerInjectable({
  channel: clearRoleCredentialsChannel,
  getHandler: (di) => di.inject(clearAwsCredentialsInjectionToken),
});

export const getResolvedCredentialsAnswer = getRequestChannelListenerInjectable({
  channel: getResolvedAwsCredentialsChannel,
  getHandler: (di) =>
    withTryForFormalError(
      async (profileName) => {
        await di.inject(renewExpiredAwsCredentialsInjectionToken)(profileName);
        const options = await di.inject(getAwsClientOptionsInjectionToken)(profileName);
        const { accessKeyId, secretAccessKey, sessionToken } = await options.credentials();

        return {
          AWS_ACCESS_KEY_ID: accessKeyId,
          AWS_SECRET_ACCESS_KEY: secretAccessKey,
          ...(sessionToken && { AWS_SESSION_TOKEN: sessionToken }),
          AWS_REGION: options.region,
        };
      },
      (error) => error as Error,
    ),
});
