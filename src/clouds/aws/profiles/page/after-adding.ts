import { showNewCloudAccountInjectionToken } from "#clouds/accounts/page/contracts.ts";
import {
  awsProfileKind,
  reloadAwsCredentialsStatusChannel,
  triggerReloadAwsConfigFileChannel,
} from "#clouds/aws/contracts.ts";
import { make } from "#core/container/injectable.ts";
import {
  requestFromChannelInjectionToken,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";

/** Lets the catalog know of a new profile, and shows the user its clusters. */
export const showNewAwsProfileInjectable = make(
  "show-new-aws-profile",
  (di) =>
    async (profileName: string): Promise<void> => {
      di.inject(sendMessageToChannelInjectionToken)(triggerReloadAwsConfigFileChannel);
      await di.inject(requestFromChannelInjectionToken)(
        reloadAwsCredentialsStatusChannel,
        profileName,
      );
      await di.inject(showNewCloudAccountInjectionToken)(awsProfileKind, profileName);
    },
);
