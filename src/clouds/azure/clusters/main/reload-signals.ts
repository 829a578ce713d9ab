/*
 * Holds the signals for listing anew and raises them when a window sends a message. The sources in
 * entities.ts read the organizations and subscriptions boxes within their listings, so a changed
 * box runs these again without waiting for the next minute.
 */
import { observable } from "mobx";
import {
  triggerReloadAzureSubscriptionsChannel,
  triggerReloadTenantsChannel,
} from "#clouds/azure/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import { getMessageChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { azureReloadSignalsInjectionToken, signalReload } from "./contracts.ts";

/**
 * Listeners and listings have to share these very boxes, since MobX tracks the object that was
 * read.
 */
export const azureReloadSignalsInjectable = provide(azureReloadSignalsInjectionToken, () => ({
  organizations: observable.box(0),
  subscriptions: observable.box(0),
  resourceGroups: observable.box(0),
}));

export const triggerReloadTenantsListener = getMessageChannelListenerInjectable({
  id: "trigger-reload-tenants-listener",
  channel: triggerReloadTenantsChannel,
  // The signals are injected when a message arrives, not when the listener is registered.
  getHandler: (di) => () => {
    const { organizations, resourceGroups } = di.inject(azureReloadSignalsInjectionToken);
    signalReload(organizations);
    // Who has signed in again may see what he didn't before.
    signalReload(resourceGroups);
  },
});

export const triggerReloadAzureSubscriptionsListener = getMessageChannelListenerInjectable({
  id: "trigger-reload-azure-subscriptions-listener",
  channel: triggerReloadAzureSubscriptionsChannel,
  getHandler: (di) => () => signalReload(di.inject(azureReloadSignalsInjectionToken).subscriptions),
});
