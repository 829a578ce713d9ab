/*
 * Watches the clusters that are connecting and shows a notice for each whose updates hold a login
 * message. findLoginRequest picks the message, LoginRequest turns the address in it into a link,
 * and one autorun compares the result with the text last shown for that cluster. From this it
 * decides whether to show, replace or dismiss a notice. The map of shown texts lives as long as
 * the autorun, whose disposer is handed back to the caller.
 */
import { autorun } from "mobx";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { followComputedChannelInjectionToken } from "#core/computed-channels/contracts.ts";
import {
  dismissNotificationInjectionToken,
  showInfoNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import {
  type ConnectionUpdate,
  clusterConnectionStatusInjectionToken,
  clusterConnectionUpdatesChannel,
} from "#kube/clusters/contracts.ts";
import { clusterRecordsInjectionToken } from "#kube/clusters/records/contracts.ts";
import { BrowserLink } from "#ui/components/links/links.tsx";

const address = /(https?:\/\/[^\s"'<>]+[^\s"'<>.,;:!?)])/;
const request = /\b(?:code|log ?in|sign ?in|browser|authenticate)\b/i;

/** The address at which a program lets the user log in, often with a code to enter there. */
export const findLoginRequest = (updates: readonly ConnectionUpdate[]): string | undefined =>
  updates.findLast(({ message }) => address.test(message) && request.test(message))?.message;

const LoginRequest = ({ name, text }: { readonly name: string; readonly text: string }) => (
  <>
    <b>{name}</b> waits for your login.{"\n"}
    {text
      .split(address)
      .map((part, index) =>
        index % 2 === 1 ? <BrowserLink key={index} to={part} children={part} /> : part,
      )}
  </>
);

const noUpdates: readonly ConnectionUpdate[] = [];
const getId = (clusterId: string) => `login to ${clusterId}`;

/** Shows what the user has to do before a cluster can be connected, for as long as that takes. */
export const tellOfLogins = getInstantInjectableBunch({
  id: "tell-of-logins",
  windows: ["application"],
  run: {
    consumptions: [
      clusterConnectionStatusInjectionToken,
      clusterDisplayNameInjectionToken,
      clusterRecordsInjectionToken,
      dismissNotificationInjectionToken,
      followComputedChannelInjectionToken,
      showInfoNotificationInjectionToken,
    ],
    instantiate: (di) => () => () => {
      const clusters = di.inject(clusterRecordsInjectionToken)();
      const follow = di.inject(followComputedChannelInjectionToken)()({
        channel: clusterConnectionUpdatesChannel,
        pendingValue: noUpdates,
      });
      const show = di.injectMaybe(showInfoNotificationInjectionToken)();
      const dismiss = di.injectMaybe(dismissNotificationInjectionToken)();
      const shown = new Map<string, string>();

      return autorun(() => {
        for (const { id } of clusters.get()) {
          // The updates are followed only while the cluster connects. Any other status gives
          // undefined, which takes the notice away below.
          const isConnecting =
            di.inject(clusterConnectionStatusInjectionToken)(id).get() === "connecting";
          const text = isConnecting ? findLoginRequest(follow(id).get()) : undefined;

          // The autorun runs again for a change in any cluster. Without this check, each run would
          // show the same notices anew.
          if (text === shown.get(id)) {
            continue;
          }

          if (text === undefined) {
            shown.delete(id);
            // The id is the one given to show, which is how the notice is found again.
            dismiss?.(getId(id));
          } else {
            shown.set(id, text);
            const name = di.inject(clusterDisplayNameInjectionToken)(id).get() ?? "";
            show?.(<LoginRequest name={name} text={text} />, { id: getId(id), timeout: 0 });
          }
        }
      });
    },
  },
});
