import { navigateToClusterSettingsInjectionToken } from "#catalog/clusters/contracts.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { getMessageChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { showInfoNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { shownClusterInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { clusterListNamespaceForbiddenChannel } from "#kube/clusters/contracts.ts";
import { Button, Div } from "#ui/elements/elements.ts";

/** Main finds it out again and again. The user is told once. */
export const tellOfForbiddenNamespacesInjectable = getMessageChannelListenerInjectable({
  id: "tell-of-forbidden-namespaces",
  channel: clusterListNamespaceForbiddenChannel,
  tags: [applicationWindowOnly],
  getHandler: (di) => {
    const showSettings = di.inject(navigateToClusterSettingsInjectionToken);
    const toldOf = new Set<string>();

    return (clusterId) => {
      const [showInfo] = di.injectMany(showInfoNotificationInjectionToken);

      if (toldOf.has(clusterId)) {
        return;
      }

      toldOf.add(clusterId);
      const { name } = di.inject(shownClusterInjectionToken, clusterId);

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
              close?.();

              return showSettings({ clusterId, sectionId: "namespaces" });
            }}
          >
            Open Cluster Settings
          </Button>
        </Div>,
        { timeout: 0 },
      );
    };
  },
});
