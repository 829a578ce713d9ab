/*
 * Lets the user rename Azure subscriptions, resource groups and organizations, and labels two of
 * them in the navigator. The menu items offer renaming, and the registrations supply the handler
 * for each entity kind. Each handler comes from one helper, which skips unchanged names, sends the
 * request it was given and notifies the user of the result. The three differ in their channel and
 * in the ids they take from the entity.
 */
import { onEntityRenameRegistrationInjectionToken } from "#catalog/entities/contracts.ts";
import { navigatorNodeTooltipInjectionToken } from "#catalog/navigator/contracts.ts";
import { getRenameMenuItemInjectableBunch } from "#clouds/accounts/page/contracts.ts";
import {
  type AzureOrganizationSpec,
  type AzureResourceGroupSpec,
  type AzureSubscriptionSpec,
  azureAksOrganizationKind,
  azureResourceGroupKind,
  azureSubscriptionKind,
  renameAksOrganizationChannel,
  renameAksResourceGroupChannel,
  renameAksSubscriptionChannel,
} from "#clouds/azure/contracts.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import {
  showErrorNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import type { Result } from "#core/utilities/results/result.ts";
import { type Entity, entityApiVersion } from "#kube/entities/contracts.ts";

/** Renames an entity for this application alone, and tells the user how that went. */
const getRenaming =
  (
    di: Di,
    what: string,
    request: (entity: Entity, newName: string) => Promise<Result<unknown, Error>>,
  ) =>
  async (entity: Entity, newName: string): Promise<void> => {
    // Read before the request, so the success text can name the old name even if the entity
    // changes meanwhile.
    const { name } = entity.metadata;

    // An unchanged name sends nothing and shows nothing. The comparison is exact, so "Dev" to
    // "dev" does count as a renaming.
    if (newName === name) {
      return;
    }

    // The request is expected to answer with a result. A rejected promise is not caught here and
    // passes on to the caller.
    const renamed = await request(entity, newName);

    if (renamed.isOk) {
      di.inject(showSuccessNotificationInjectionToken)(
        `Azure ${what} renamed successfully from ${name} to ${newName}!`,
      );
    } else {
      di.inject(showErrorNotificationInjectionToken)(
        `Failed to rename Azure ${what}: ${renamed.error.message}`,
      );
    }
  };

/**
 * An injectable of its own, which the registration below injects; the other two renamings are
 * built inside their registrations.
 */
export const renameAksSubscriptionInjectable = make("rename-aks-subscription", (di) =>
  getRenaming(di, "subscription", ({ metadata, spec }, newSubscriptionName) => {
    // The tenant id may be absent from the spec, and an empty string is sent in its place. The
    // subscription id has no such fallback.
    const { tenantId = "", subscriptionId } = spec as AzureSubscriptionSpec;

    return di.inject(requestFromChannelInjectionToken)(renameAksSubscriptionChannel, {
      subscriptionName: metadata.name,
      newSubscriptionName,
      tenantId,
      subscriptionId,
    });
  }),
);

/**
 * Connects the renaming above to entities of the subscription kind; the API version and the kind
 * together select them.
 */
export const onAksSubscriptionRenameRegistrationInjectable = getInjectable({
  id: "on-aks-subscription-rename-registration",
  injectionToken: onEntityRenameRegistrationInjectionToken,
  instantiate: (di) => ({
    apiVersion: entityApiVersion,
    kind: azureSubscriptionKind,
    onRename: di.inject(renameAksSubscriptionInjectable),
  }),
});

/**
 * The whole spec is sent, as a resource group is identified by more than its name. The new name is
 * spread in last, so a field of the same name in the spec cannot override it.
 */
export const onAksResourceGroupRenameRegistrationInjectable = getInjectable({
  id: "on-aks-resource-group-rename-registration",
  injectionToken: onEntityRenameRegistrationInjectionToken,
  instantiate: (di) => ({
    apiVersion: entityApiVersion,
    kind: azureResourceGroupKind,
    onRename: getRenaming(di, "resource group", ({ spec }, newName) =>
      di.inject(requestFromChannelInjectionToken)(renameAksResourceGroupChannel, {
        ...(spec as AzureResourceGroupSpec),
        newName,
      }),
    ),
  }),
});

/**
 * Sends just the tenant id and the new name, since the tenant id is enough to identify an
 * organization.
 */
export const onAksOrganizationRenameRegistrationInjectable = getInjectable({
  id: "on-aks-organization-rename-registration",
  injectionToken: onEntityRenameRegistrationInjectionToken,
  instantiate: (di) => ({
    apiVersion: entityApiVersion,
    kind: azureAksOrganizationKind,
    onRename: getRenaming(di, "organization", ({ spec }, newName) =>
      di.inject(requestFromChannelInjectionToken)(renameAksOrganizationChannel, {
        tenantId: (spec as AzureOrganizationSpec).tenantId,
        newName,
      }),
    ),
  }),
});

/**
 * One item for each kind that has a rename registration above; the items and the handlers are
 * matched by kind, so a new kind needs both.
 */
export const renameMenuItems = getInjectableBunch([
  getRenameMenuItemInjectableBunch({
    id: "rename-aks-subscription-menu-item",
    kind: azureSubscriptionKind,
  }),
  getRenameMenuItemInjectableBunch({
    id: "rename-aks-resource-group-menu-item",
    kind: azureResourceGroupKind,
  }),
  getRenameMenuItemInjectableBunch({
    id: "rename-aks-organization-menu-item",
    kind: azureAksOrganizationKind,
  }),
]);

/**
 * Appends the type to the name, because a subscription and a resource group may be called the
 * same: "dev" becomes "dev (Subscription)".
 */
export const navigatorSubscriptionTooltipInjectable = getInjectable({
  id: "navigator-subscription-tooltip",
  injectionToken: navigatorNodeTooltipInjectionToken.for(azureSubscriptionKind),
  instantiate: () => (entity) => `${entity.metadata.name} (Subscription)`,
});

/**
 * The counterpart for resource groups, where "dev" becomes "dev (Resource Group)".
 */
export const navigatorResourceGroupTooltipInjectable = getInjectable({
  id: "navigator-resource-group-tooltip",
  injectionToken: navigatorNodeTooltipInjectionToken.for(azureResourceGroupKind),
  instantiate: () => (entity) => `${entity.metadata.name} (Resource Group)`,
});
