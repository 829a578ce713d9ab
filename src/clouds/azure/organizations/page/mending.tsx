/*
 * Puts icons beside Azure organizations and subscriptions in the navigator when something is
 * wrong, and tries to mend it on a click. An organization outside the available phase gets a lock,
 * which leads to the client secret modal or to signing in by browser. An available organization,
 * or a subscription, gets a warning when its status has a message. The mending ends in messages
 * that ask for a reload, so the icons follow the entity's status rather than the outcome of the
 * click.
 */
import { observer } from "mobx-react";
import { navigatorRightIconRegistrationInjectionToken } from "#catalog/navigator/contracts.ts";
import { navigatorUiOrigin } from "#clouds/accounts/page/contracts.ts";
import {
  azureAksOrganizationKind,
  azureOrganizationPhases,
  azureSubscriptionKind,
  triggerReloadAzureSubscriptionsChannel,
  triggerReloadTenantsChannel,
} from "#clouds/azure/contracts.ts";
import { reauthenticateChannel } from "#clouds/azure/sign-in/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import {
  requestFromChannelInjectionToken,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import {
  showErrorNotificationInjectionToken,
  showInfoNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { type Entity, entityApiVersion } from "#kube/entities/contracts.ts";
import { VpnLockIcon, WarningIcon } from "#ui/components/icons/named-icons.tsx";
import { openAddAzureOrganizationModalInjectable } from "./add-modal.tsx";

/**
 * Spread into the registration below to say which entities the lock icon applies to.
 */
const organizationKind = { apiVersion: entityApiVersion, kind: azureAksOrganizationKind };

type OfEntity = { readonly entity: Entity };

/** Asks the user for what it takes to list an organization again. */
export const mendAzureOrganizationInjectable = make("mend-azure-organization", (di) => {
  const openModal = di.inject(openAddAzureOrganizationModalInjectable);

  // Takes the whole entity, because the phase decides the way of mending while the id and name
  // serve the request and the texts.
  return async ({ metadata: { id: tenantId, name }, status }: Entity): Promise<void> => {
    if (status?.phase === azureOrganizationPhases.secretNeeded) {
      // The tenant id is passed along with the origin, so the modal is opened for this
      // organization. No reload is sent from this branch.
      await openModal(navigatorUiOrigin, tenantId);

      return;
    }

    const dismiss = di.inject(showInfoNotificationInjectionToken)(
      `Sign in to ${name} in your browser.`,
    );
    // Waits for the browser sign-in to end; the info notification stays up until then unless
    // something else closes it.
    const signedIn = await di.inject(requestFromChannelInjectionToken)(reauthenticateChannel, {
      tenantId,
    });
    // Called before the outcome is looked at, so the invitation to sign in does not linger beside
    // an error.
    dismiss();

    if (!signedIn.isOk) {
      di.inject(showErrorNotificationInjectionToken)(
        `Failed to sign in to ${name}: ${signedIn.error.message}`,
      );
    }

    // Sent after a failed sign-in as well, so that the tenants are listed again whatever the
    // answer was.
    di.inject(sendMessageToChannelInjectionToken)(triggerReloadTenantsChannel);
  };
});

export const azureOrganizationLockInjectable = getInjectable({
  id: "azure-organization-lock",
  injectionToken: navigatorRightIconRegistrationInjectionToken,
  instantiate: () => ({
    ...organizationKind,
    Icon: observer(({ entity }: OfEntity) => {
      const mend = useInject(mendAzureOrganizationInjectable);
      // An entity without a status, or without a phase in it, counts as available. That keeps the
      // lock away from organizations whose state is not known yet.
      const { phase = azureOrganizationPhases.available, message } = entity.status ?? {};

      return phase === azureOrganizationPhases.available ? (
        <ListingProblem entity={entity} />
      ) : (
        <VpnLockIcon $size="s" title={message} $onClick={() => mend(entity)} />
      );
    }),
  }),
});

/** Says why Azure lists nothing, and asks it again when it is clicked. */
const ListingProblem = ({ entity: { status } }: OfEntity) => {
  // Shared by organizations and subscriptions, and drawn just when the status has a message. A
  // reason "Denied" with the message "No access" gives the title "Denied. No access".
  const sendMessage = useInject(sendMessageToChannelInjectionToken);

  return status?.message ? (
    <WarningIcon
      $size="s"
      title={`${status.reason}. ${status.message}`}
      $onClick={() => {
        // Both reloads are requested, because this component does not distinguish whether the
        // entity is an organization or a subscription.
        sendMessage(triggerReloadTenantsChannel);
        sendMessage(triggerReloadAzureSubscriptionsChannel);
      }}
    />
  ) : null;
};

/**
 * Subscriptions have no lock: the warning is used directly as their icon.
 */
export const azureSubscriptionProblemInjectable = getInjectable({
  id: "azure-subscription-problem",
  injectionToken: navigatorRightIconRegistrationInjectionToken,
  instantiate: () => ({
    apiVersion: entityApiVersion,
    kind: azureSubscriptionKind,
    Icon: ListingProblem,
  }),
});
