import { runInAction } from "mobx";
import { removeCloudKubeconfigsInjectionToken } from "#clouds/accounts/main/contracts.ts";
import {
  azureCertificateAuthoritiesInjectionToken,
  azureReloadSignalsInjectionToken,
  getFolderOfAzureKubeconfigs,
  signalReload,
} from "#clouds/azure/clusters/main/contracts.ts";
import { removeAksOrganizationChannel } from "#clouds/azure/contracts.ts";
import {
  authenticationRecordsInjectionToken,
  clientCredentialsChangedChannel,
  OrganizationAuthKind,
  organizationsStateInjectionToken,
  removedOrganizationsStateInjectionToken,
  resourceGroupsStateInjectionToken,
  subscriptionsStateInjectionToken,
} from "#clouds/azure/sign-in/contracts.ts";
import {
  clientCredentialsCacheInjectionToken,
  forgetAzureTokensInjectionToken,
  rawClientCredentialsParamsCacheInjectionToken,
} from "#clouds/azure/sign-in/main/contracts.ts";
import {
  getRequestChannelListenerInjectable,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import { removePathInjectable } from "#storage/file-system/contracts.ts";
import { getAzureConfigFolderInjectable } from "./command-line-folder.ts";
import { getOutcomes } from "./outcomes.ts";

export const removeOrganizationAnswer = getRequestChannelListenerInjectable({
  channel: removeAksOrganizationChannel,
  getHandler: (di) => {
    const { succeed, fail } = getOutcomes(di, "aks-organization-remove");

    return async ({ tenantId }) => {
      if (!tenantId) {
        return result.error(new Error("tenantId must be provided"));
      }

      const organizations = await di.inject(organizationsStateInjectionToken);
      const records = await di.inject(authenticationRecordsInjectionToken);
      const removed = await di.inject(removedOrganizationsStateInjectionToken);
      const keyedByTenant = await Promise.all([
        di.inject(subscriptionsStateInjectionToken),
        di.inject(resourceGroupsStateInjectionToken),
        di.inject(azureCertificateAuthoritiesInjectionToken),
      ]);
      const organization = organizations.get(tenantId);

      if (!organization) {
        return fail(`Failed to find organization with tenant id ${tenantId}`);
      }

      const authRecordId =
        organization.auth.kind === OrganizationAuthKind.SSO
          ? organization.auth.authRecordId
          : undefined;
      const isLastOfSignIn =
        authRecordId !== undefined &&
        Array.from(organizations.values()).every(
          ({ tenantId: other, auth }) =>
            other === tenantId ||
            auth.kind !== OrganizationAuthKind.SSO ||
            auth.authRecordId !== authRecordId,
        );

      runInAction(() => {
        organizations.delete(tenantId);
        // Another sign-in may see it as well.
        removed.add(tenantId);

        if (isLastOfSignIn) {
          records.delete(authRecordId);
        }

        for (const map of keyedByTenant) {
          for (const key of map.keys()) {
            if (key.startsWith(`${tenantId}-`)) {
              map.delete(key);
            }
          }
        }

        di.inject(clientCredentialsCacheInjectionToken).delete(tenantId);
        di.inject(rawClientCredentialsParamsCacheInjectionToken).delete(tenantId);
      });

      if (isLastOfSignIn) {
        await di.inject(forgetAzureTokensInjectionToken)(authRecordId);
      }

      if (organization.auth.kind === OrganizationAuthKind.ClientCredentials) {
        di.inject(sendMessageToChannelInjectionToken)(clientCredentialsChangedChannel, {
          tenantId,
          hasCredentials: false,
        });
      }

      const files = await Promise.all([
        di.inject(removeCloudKubeconfigsInjectionToken)(getFolderOfAzureKubeconfigs(tenantId)),
        di.inject(removePathInjectable)(await di.inject(getAzureConfigFolderInjectable)(tenantId)),
      ]);
      signalReload(di.inject(azureReloadSignalsInjectionToken).organizations);

      return files.every(({ isOk }) => isOk)
        ? succeed()
        : fail("Failed to remove the files of the organization");
    };
  },
});
