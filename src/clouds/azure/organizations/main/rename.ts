import { runInAction } from "mobx";
import {
  azureReloadSignalsInjectionToken,
  listAzureSubscriptionsInjectionToken,
  signalReload,
} from "#clouds/azure/clusters/main/contracts.ts";
import {
  renameAksOrganizationChannel,
  renameAksResourceGroupChannel,
  renameAksSubscriptionChannel,
} from "#clouds/azure/contracts.ts";
import {
  getResourceGroupKey,
  getSubscriptionKey,
  organizationsStateInjectionToken,
  resourceGroupsStateInjectionToken,
  subscriptionsStateInjectionToken,
} from "#clouds/azure/sign-in/contracts.ts";
import { persistOrganizationInjectionToken } from "#clouds/azure/sign-in/main/contracts.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { result } from "#core/utilities/results/result.ts";
import { withTryForResult } from "#core/utilities/results/try-for-result.ts";
import { getOutcomes } from "./outcomes.ts";

// The new names are known to this application alone.

export const renameSubscriptionAnswer = getRequestChannelListenerInjectable({
  channel: renameAksSubscriptionChannel,
  getHandler: (di) => {
    const { succeed, fail } = getOutcomes(di, "aks-subscription");

    return async ({ tenantId, subscriptionId, subscriptionName, newSubscriptionName }) => {
      if (!tenantId) {
        return result.error(new Error("Tenant id must be provided"));
      }

      if (!subscriptionId || !subscriptionName || !newSubscriptionName) {
        return result.error(new Error("Subscription id, name and new name must be provided"));
      }

      const listed = await withTryForResult(di.inject(listAzureSubscriptionsInjectionToken))(
        tenantId,
      );

      if (!listed.isOk) {
        return fail(formatUnknownError(listed.error));
      }

      const renamed = listed.value.find(
        ({ subscription }) => subscription.subscriptionId === subscriptionId,
      );

      if (!renamed) {
        return fail("Subscription not found", `Subscription "${subscriptionName}" not found`);
      }

      const overrides = await di.inject(subscriptionsStateInjectionToken);
      const isTaken = listed.value.some(
        ({ subscription: { subscriptionId: id = "", displayName } }) =>
          (overrides.get(getSubscriptionKey(tenantId, id))?.subscription.displayName ||
            displayName) === newSubscriptionName,
      );

      if (isTaken) {
        return result.error(
          new Error(`Subscription with name "${newSubscriptionName}" already exists`),
        );
      }

      runInAction(() =>
        overrides.set(getSubscriptionKey(tenantId, subscriptionId), {
          authRecordId: renamed.authRecordId,
          subscription: { subscriptionId, tenantId, displayName: newSubscriptionName },
        }),
      );
      signalReload(di.inject(azureReloadSignalsInjectionToken).subscriptions);

      return succeed("rename");
    };
  },
});

export const renameResourceGroupAnswer = getRequestChannelListenerInjectable({
  channel: renameAksResourceGroupChannel,
  getHandler:
    (di) =>
    async ({ tenantId, subscriptionId, resourceGroupName, newName }) => {
      if (!newName) {
        return result.error(new Error("The new name must be provided"));
      }

      const overrides = await di.inject(resourceGroupsStateInjectionToken);
      runInAction(() =>
        overrides.set(getResourceGroupKey(tenantId, subscriptionId, resourceGroupName), {
          displayName: newName,
        }),
      );

      return getOutcomes(di, "aks-resource-group").succeed("rename");
    },
});

export const renameOrganizationAnswer = getRequestChannelListenerInjectable({
  channel: renameAksOrganizationChannel,
  getHandler:
    (di) =>
    async ({ tenantId, newName }) => {
      const organization = (await di.inject(organizationsStateInjectionToken)).get(tenantId);

      if (!organization || !newName) {
        return result.error(new Error("An organization and its new name must be provided"));
      }

      await di.inject(persistOrganizationInjectionToken)({ ...organization, displayName: newName });
      signalReload(di.inject(azureReloadSignalsInjectionToken).organizations);

      return getOutcomes(di, "aks-organization").succeed("rename");
    },
});
