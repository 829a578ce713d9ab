/*
 * Provides what the port forwarding pages work with: the saved forwards and the store of each
 * cluster, the opening of a forward in the browser, and the notifications that lead to the port
 * forwarding tab. The store is built from the persisted records of its cluster and reports errors
 * through the notification made for that same cluster. Events from outside reach it by cluster id:
 * a connected cluster brings its store into being, and a message about an ended forward is passed
 * on to it.
 */
import { observable } from "mobx";
import { getInjectable, getKeyedSingletonLifecycle, provide } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { openLinkInBrowserInjectionToken } from "#core/desktop-operations/contracts.ts";
import { logErrorInjectionToken, loggerInjectionToken } from "#core/logging/contracts.ts";
import { getMessageChannelListenerInjectable } from "#core/messaging/contracts.ts";
import {
  type ShowNotification,
  showErrorNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { onClusterConnectedInjectionToken } from "#kube/clusters/connecting/contracts.ts";
import { waitForClusterToBeReadyInjectionToken } from "#kube/clusters/contracts.ts";
import { apiBaseInjectionToken } from "#kube/internal-proxy/contracts.ts";
import { showTabInjectionToken } from "#resources/tabs/contracts.ts";
import { waitUntilPortIsFreeInjectionToken } from "#storage/child-processes/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { Button } from "#ui/components/buttons/button.tsx";
import { Div, P } from "#ui/elements/elements.ts";
import { onDockViewDestroyInjectionToken } from "#workspace/dock/contracts.ts";
import {
  openPortForwardInjectionToken,
  type PortForwardRecord,
  persistedStateForPortForwardsInjectionToken,
  portForwardAddress,
  portForwardEndedChannel,
  portForwardStoreInjectionToken,
  showAboutPortForwardingNotificationInjectionToken,
  showErrorPortForwardingNotificationInjectionToken,
} from "../contracts.ts";
import { PortForwardStore } from "./store.ts";

/**
 * Keeps one instance for each cluster id. Whoever injects the store or the persisted records with
 * the same id shares them, which is why changes show up everywhere at once.
 */
const ofCluster = getKeyedSingletonLifecycle<string>();

export const persistedStateForPortForwardsInjectable = getInjectable({
  id: "persisted-state-for-port-forwards",
  injectionToken: persistedStateForPortForwardsInjectionToken,
  lifecycle: ofCluster,
  // The array is observable but its records aren't, so a change inside a record goes unnoticed:
  // replace the record in the array instead. The cluster id is part of the key, which keeps the
  // forwards of clusters apart.
  instantiate: (di, clusterId: string) =>
    di.inject(getPersistedInjectionToken)(
      ["port-forward", clusterId],
      observable.array<PortForwardRecord>([], { deep: false }),
      isObject,
    ),
});

/** Who gets the cluster later isn't to forward what somebody else did. */
export const forgetPortForwardsOfGoneClusterInjectable = getInjectable({
  id: "forget-port-forwards-of-gone-cluster",
  injectionToken: onDockViewDestroyInjectionToken,
  // Removes the persisted records only. It doesn't stop a forward that is running.
  instantiate: (di) => (clusterId) =>
    di.inject(persistedStateForPortForwardsInjectionToken, clusterId).remove(),
});

export const openPortForwardInjectable = provide(
  openPortForwardInjectionToken,
  (di) => async (portForward) => {
    // Worked out before the `try`, because the error message in the `catch` names the address too.
    const address = portForwardAddress(portForward);

    try {
      // A failure to open is logged and shown here and not thrown on, so callers such as the menu
      // can await this without catching it.
      await di.inject(openLinkInBrowserInjectionToken)(address);
    } catch (error) {
      const { port, kind, namespace, name } = portForward;
      di.inject(logErrorInjectionToken)("failed to open in browser: ", error, {
        port,
        kind,
        namespace,
        name,
      });
      di.inject(showErrorNotificationInjectionToken)(`Failed to open ${address} in browser`);
    }
  },
);

export const showPortForwardsTabInjectable = getInjectable({
  id: "show-port-forwards-tab",
  lifecycle: ofCluster,
  // The token gives a promise of the function, so it is awaited first and then called. Both happen
  // on the click, not when the notification is made.
  instantiate: (di, clusterId: string) => async () =>
    (await di.inject(showTabInjectionToken))({ clusterId, resource: "/port-forwards" }),
});

/**
 * Shared by both kinds of notification, so that they stay for the same time.
 */
const notificationTimeout = 10_000;

const showWithButton = (
  show: ShowNotification,
  {
    id,
    clusterId,
    text,
    button,
    showTab,
  }: {
    /**
     * When left out, no `id` key is passed on at all, instead of one that is undefined.
     */
    readonly id?: string;
    readonly clusterId: string;
    readonly text: string;
    readonly button: string;
    readonly showTab: () => Promise<unknown>;
  },
) => {
  // `close` is used inside the very content that is passed to `show`. That works because the
  // button can be clicked only after `show` has returned.
  const close = show(
    <Div $flex={{ direction: "vertical", gap: "s" }}>
      <b>Port Forwarding</b>
      <P>{text}</P>
      <Div>
        <Button
          active
          outlined
          label={button}
          $onClick={async () => {
            // The notification closes only after the tab is shown. If that fails, it stays until
            // its timeout and the button can be tried again.
            await showTab();
            close();
          }}
        />
      </Div>
    </Div>,
    { timeout: notificationTimeout, clusterId, ...(id && { id }) },
  );
};

export const showAboutPortForwardingNotificationInjectable = getInjectable({
  id: "show-about-port-forwarding-notification",
  injectionToken: showAboutPortForwardingNotificationInjectionToken,
  lifecycle: ofCluster,
  // The fixed id gives each of these hints the same identity, as the text doesn't depend on the
  // forward.
  instantiate: (di, clusterId: string) => () =>
    showWithButton(di.inject(showSuccessNotificationInjectionToken), {
      id: "port-forward-notification",
      clusterId,
      text: "You can manage your port forwards on the Port Forwarding Page.",
      button: "Go to Port Forwarding",
      showTab: di.inject(showPortForwardsTabInjectable, clusterId),
    }),
});

export const showErrorPortForwardingNotificationInjectable = getInjectable({
  id: "show-notify-error-port-forwarding-notification",
  injectionToken: showErrorPortForwardingNotificationInjectionToken,
  lifecycle: ofCluster,
  // Carries no id, unlike the hint above, since each error has a text of its own.
  instantiate: (di, clusterId: string) => (text) =>
    showWithButton(di.inject(showErrorNotificationInjectionToken), {
      clusterId,
      text,
      button: "Check Port Forwarding",
      showTab: di.inject(showPortForwardsTabInjectable, clusterId),
    }),
});

export const portForwardStoreInjectable = getInjectable({
  id: "port-forward-store",
  injectionToken: portForwardStoreInjectionToken,
  lifecycle: ofCluster,
  // The store gets its collaborators from here and doesn't look them up itself. Those that concern
  // one cluster are injected with the same id, so records, notifications and API base belong
  // together.
  instantiate: (di, clusterId: string) =>
    new PortForwardStore({
      persistedPortForwards: di.inject(persistedStateForPortForwardsInjectionToken, clusterId),
      logger: di.inject(loggerInjectionToken),
      showErrorPortForwardingNotification: di.inject(
        showErrorPortForwardingNotificationInjectionToken,
        clusterId,
      ),
      apiBase: di.inject(apiBaseInjectionToken, clusterId),
      waitUntilPortIsFree: di.inject(waitUntilPortIsFreeInjectionToken),
      setControlledTimeout: di.inject(setControlledTimeoutInjectionToken),
      // Passed as a function, so the waiting begins when the store asks for it and not when the
      // store is created.
      untilClusterIsReady: () => di.inject(waitForClusterToBeReadyInjectionToken)(clusterId),
    }),
});

/** The start of saved forwards, as soon as their cluster can be reached. */
export const startSavedPortForwardsInjectable = getInjectable({
  id: "start-saved-port-forwards",
  injectionToken: onClusterConnectedInjectionToken,
  tags: [applicationWindowOnly],
  // Looking the store up is the whole work here, as its creation is what matters. On a later
  // connection of the same cluster the lookup gives the existing store, not a second one.
  instantiate: (di) => (clusterId: string) => di.inject(portForwardStoreInjectionToken, clusterId),
});

export const portForwardEndedListenerInjectable = getMessageChannelListenerInjectable({
  id: "port-forward-ended",
  channel: portForwardEndedChannel,
  // `clusterId` picks the store and `reason` is passed separately, so `target` is left with just
  // the fields that describe the forward.
  getHandler:
    (di) =>
    ({ clusterId, reason, ...target }) =>
      di.inject(portForwardStoreInjectionToken, clusterId).markAsEnded(target, reason),
});
