import { onEntityRenameRegistrationInjectionToken } from "#catalog/entities/contracts.ts";
import { revealNewEntityInjectionToken } from "#catalog/navigator/contracts.ts";
import type { CloudAccount } from "#clouds/accounts/contracts.ts";
import { getAskingRemovalInjectable } from "#clouds/accounts/page/contracts.ts";
import {
  awsProfileKind,
  clearRoleCredentialsChannel,
  removeAwsProfileChannel,
  renameAwsProfileChannel,
  renameRoleCredentialsChannel,
  triggerReloadAwsConfigFileChannel,
} from "#clouds/aws/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import {
  requestFromChannelInjectionToken,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import {
  showErrorNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { disconnectClustersForEntityInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import {
  entityApiVersion,
  requestEntitiesWithKindInjectionToken,
} from "#kube/entities/contracts.ts";
import { defaultAwsProfile } from "./contracts.ts";

const profileKind = { apiVersion: entityApiVersion, kind: awsProfileKind };

export const removeAwsProfileInjectable = make("remove-aws-profile", (di) => {
  const request = di.inject(requestFromChannelInjectionToken);
  const sendMessage = di.inject(sendMessageToChannelInjectionToken);
  const showError = di.inject(showErrorNotificationInjectionToken);
  const showSuccess = di.inject(showSuccessNotificationInjectionToken);
  const tell = di.inject(tellTelemetryInjectionToken);
  const requestEntities = di.inject(requestEntitiesWithKindInjectionToken);

  return async ({ name: profileName }: CloudAccount, uiOrigin: string): Promise<void> => {
    const profiles = await requestEntities(profileKind);
    const uid = profiles.find(({ metadata }) => metadata.id === profileName)?.metadata.uid;
    const removed = await request(removeAwsProfileChannel, profileName);
    const tellOfEnd = (action: string) =>
      tell({ name: "aws-profile-remove", action, userInteraction: true, params: { uiOrigin } });

    if (!removed.isOk) {
      tellOfEnd("error");
      showError(`Failed to remove AWS profile: ${removed.error.message}`);
      sendMessage(triggerReloadAwsConfigFileChannel);

      return;
    }

    tellOfEnd("success");
    showSuccess(`AWS profile ${profileName} removed successfully!`);

    if (uid) {
      const disconnectClusters = await di.inject(disconnectClustersForEntityInjectionToken);
      await disconnectClusters(uid);
    }

    sendMessage(triggerReloadAwsConfigFileChannel);
    await request(clearRoleCredentialsChannel, profileName);
  };
});

export const renameAwsProfileInjectable = getInjectable({
  id: "rename-aws-profile",
  injectionToken: onEntityRenameRegistrationInjectionToken,
  instantiate: (di) => {
    const request = di.inject(requestFromChannelInjectionToken);
    const sendMessage = di.inject(sendMessageToChannelInjectionToken);
    const showError = di.inject(showErrorNotificationInjectionToken);
    const showSuccess = di.inject(showSuccessNotificationInjectionToken);

    return {
      ...profileKind,
      // Programs look for it by its name.
      canRename: ({ metadata }) => metadata.id !== defaultAwsProfile,
      onRename: async ({ metadata: { name: profileName } }, newProfileName) => {
        if (newProfileName === profileName) {
          return;
        }

        const names = { profileName, newProfileName };
        const renamed = await request(renameAwsProfileChannel, names);

        if (!renamed.isOk) {
          showError(`Failed to rename AWS profile: ${renamed.error.message}`);
          sendMessage(triggerReloadAwsConfigFileChannel);

          return;
        }

        showSuccess(`AWS profile renamed successfully from ${profileName} to ${newProfileName}!`);
        await request(renameRoleCredentialsChannel, names);
        sendMessage(triggerReloadAwsConfigFileChannel);

        await di.inject(revealNewEntityInjectionToken)(awsProfileKind, newProfileName);
      },
    };
  },
});

/** The removal of a profile, whose keys are gone with it. */
export const askToRemoveAwsProfileInjectable = getAskingRemovalInjectable(
  "ask-to-remove-aws-profile",
  ({ name }) => `Remove the profile ${name} from your AWS files, with its keys?`,
  removeAwsProfileInjectable,
);
