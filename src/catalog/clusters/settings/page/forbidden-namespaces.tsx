/*
 * Tells the user, once for each cluster, that he may not list its namespaces, and offers a way to
 * the setting where he can name them. A message on the channel starts it, but the notice waits
 * until the allowed namespaces of the cluster are known. The link in the notice closes it and
 * opens the settings at the section "namespaces".
 */
import { when } from "mobx";
import { navigateToClusterSettingsInjectionToken } from "#catalog/clusters/contracts.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { getMessageChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { showInfoNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { shownClusterInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import {
  clusterAllowedNamespacesInjectionToken,
  clusterListNamespaceForbiddenChannel,
  clusterResourcesToShowInjectionToken,
} from "#kube/clusters/contracts.ts";
import { Button, Div } from "#ui/elements/elements.ts";

/** Main finds it out again and again. The user is told once. */
export const tellOfForbiddenNamespacesInjectable = getMessageChannelListenerInjectable({
  id: "tell-of-forbidden-namespaces",
  channel: clusterListNamespaceForbiddenChannel,
  tags: [applicationWindowOnly],
  getHandler: (di) => {
    const showSettings = di.inject(navigateToClusterSettingsInjectionToken);
    // Lives as long as the handler, so a later message about the same cluster is ignored even
    // after the user has closed the notice.
    const toldOf = new Set<string>();

    const tell = (clusterId: string) => {
      // injectMany gives an empty list where nothing shows notifications. Then showInfo is
      // undefined and the calls below do nothing.
      const [showInfo] = di.injectMany(showInfoNotificationInjectionToken);
      const { name } = di.inject(shownClusterInjectionToken, clusterId);
      const seesNothing = di.inject(clusterResourcesToShowInjectionToken, clusterId).size === 0;

      const close = showInfo?.(
        <Div $flex={{ direction: "vertical", horizontalAlign: "left", gap: "xs" }}>
          <span>
            You may not list the namespaces of <b>{name.get()}</b>. To see more than one of them,
            name those that you have access to.
          </span>
          <Button
            role="link"
            $color="link"
            $onClick={() => {
              // close gets its value when showInfo returns. The click comes later, so it finds the
              // value set.
              close?.();

              return showSettings({ clusterId, sectionId: "namespaces" });
            }}
          >
            Open Cluster Settings
          </Button>
        </Div>,
        // Who sees nothing at all needs to know why.
        seesNothing ? { timeout: 0 } : {},
      );
    };

    return (clusterId) => {
      if (!toldOf.has(clusterId)) {
        // Marked before the wait, not after it: a second message that arrives meanwhile would
        // otherwise set up a second notice.
        toldOf.add(clusterId);
        const allowed = di.inject(clusterAllowedNamespacesInjectionToken, clusterId);
        // Runs tell once and then stops watching. If the namespaces are already known, it runs at
        // once.
        when(
          () => allowed.get() !== undefined,
          () => tell(clusterId),
        );
      }
    };
  },
});
