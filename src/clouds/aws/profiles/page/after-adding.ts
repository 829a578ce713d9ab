import {
  openNavigatorNodeInjectionToken,
  revealInNavigatorInjectionToken,
} from "#catalog/navigator/contracts.ts";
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
import { waitUntilDefined } from "#core/utilities/reactive/wait-until-defined.ts";
import { entitiesWithKindInjectionToken, entityApiVersion } from "#kube/entities/contracts.ts";

const timeToAppear = 10_000;

/** Takes the user to the row of a profile, once the catalog has it. Gives the uid. */
export const revealAwsProfileInjectable = make(
  "reveal-aws-profile",
  (di) =>
    async (profileName: string): Promise<string | undefined> => {
      const profiles = di.inject(entitiesWithKindInjectionToken, {
        apiVersion: entityApiVersion,
        kind: awsProfileKind,
      });
      const found = await waitUntilDefined(
        () => profiles.get().find(({ metadata }) => metadata.id === profileName),
        { signal: AbortSignal.timeout(timeToAppear) },
      );

      if (!found.isOk) {
        return undefined;
      }

      const { uid } = found.value.metadata;
      const reveal = await di.inject(revealInNavigatorInjectionToken);
      await reveal(uid, true);

      return uid;
    },
);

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
      const uid = await di.inject(revealAwsProfileInjectable)(profileName);

      if (uid) {
        const open = await di.inject(openNavigatorNodeInjectionToken);
        open(uid);
      }
    },
);
