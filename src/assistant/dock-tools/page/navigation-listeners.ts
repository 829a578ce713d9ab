/*
 * Leads the user to the details of one object or to the list of a kind when a tool asks for it.
 * Both listeners look up the kind, connect the cluster and only then navigate, and getListener
 * around them handles order and errors.
 */
import { navigateToKubeResourceDetailsInjectionToken } from "#resources/details/contracts.ts";
import { navigateToKubeResourceListInjectionToken } from "#resources/tabs/navigation/contracts.ts";
import { openResourceDetailsChannel, showResourceTabChannel } from "../contracts.ts";
import { connectForToolInjectable } from "./connect.ts";
import { findKindInjectable } from "./find-kind.ts";
import { getListener } from "./get-listener.ts";

export const openResourceDetailsListenerInjectable = getListener(
  "open-resource-details",
  openResourceDetailsChannel,
  (di) =>
    async ({ clusterId, resourceType, resourceName: name, namespace }) => {
      // Looked up before connecting, so an unknown type fails at once instead of after a long
      // wait.
      const kind = di.inject(findKindInjectable)(resourceType);
      await di.inject(connectForToolInjectable)(clusterId);
      await di.inject(navigateToKubeResourceDetailsInjectionToken)({
        clusterId,
        ...kind,
        ref: { name, namespace },
      });
    },
);

export const showResourceTabListenerInjectable = getListener(
  "show-resource-tab",
  showResourceTabChannel,
  (di) =>
    async ({ clusterId, resourceType, namespace }) => {
      const { kind } = di.inject(findKindInjectable)(resourceType);
      // This also waits for a pause in typing after the connection is made, so the view does not
      // change under the user's hands.
      await di.inject(connectForToolInjectable)(clusterId);
      await di.inject(navigateToKubeResourceListInjectionToken)({
        clusterId,
        kind,
        namespaces: namespace ? [namespace] : "all",
      });
    },
);
