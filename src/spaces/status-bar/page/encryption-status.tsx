/*
 * Adds an item to the right of the status bar that tells how the connection to the cluster of the
 * selected tab is encrypted. Two computed values follow that cluster: one decides whether the item
 * is visible, the other what it says. Visibility depends on the space name alone, so the item also
 * stays while the cluster isn't connected.
 */
import { computed } from "mobx";
import { observer } from "mobx-react";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { openLinkInBrowserInjectionToken } from "#core/desktop-operations/contracts.ts";
import { buildSettingInjectionToken } from "#core/platform/contracts.ts";
import { activeClusterEntityForSelectedTabInjectionToken } from "#resources/tabs/contracts.ts";
import { VpnLockIcon } from "#ui/components/icons/named-icons.tsx";
import { Button } from "#ui/elements/elements.ts";
import { statusBarItemInjectionToken } from "#workspace/status-bar/contracts.ts";

export const currentClusterIsConnectedInjectable = make("current-cluster-is-connected", (di) => {
  const cluster = di.inject(activeClusterEntityForSelectedTabInjectionToken);

  // The cluster is read inside the computed, so a change of tab or of phase counts at once. No
  // cluster or no status gives false.
  return computed(() => cluster.get()?.status?.phase === "connected");
});

export const currentClusterIsSpacesClusterInjectable = make(
  "current-cluster-is-spaces-cluster",
  (di) => {
    const cluster = di.inject(activeClusterEntityForSelectedTabInjectionToken);

    // A missing or empty space name counts as no shared cluster.
    return computed(() => Boolean(cluster.get()?.spec?.spaceName));
  },
);

/** Whether the way to the shared cluster in front is encrypted from end to end. */
export const EncryptionStatus = getInjectableComponent({
  id: "cluster-connect-status",
  Component: observer(() => {
    const isConnected = useInject(currentClusterIsConnectedInjectable).get();
    const openLink = useInject(openLinkInBrowserInjectionToken);
    // Without this setting a click does nothing.
    const documentation = useInject(buildSettingInjectionToken, "OSTREL_SPACES_DOCUMENTATION");
    // The phase "connected" gives "Encryption: AES-256" and a tooltip; any other gives
    // "Encryption: -" and none.
    const status = isConnected ? "AES-256" : "-";

    return (
      <Button
        $flex={{ verticalAlign: "center", gap: "xs" }}
        $tooltip={isConnected ? "Connection is secured using AES-256 (E2EE)" : undefined}
        $onClick={() => documentation && openLink(documentation)}
        data-cluster-connect-status-test
        data-encryption-status-test={status}
      >
        <VpnLockIcon $size="m" />
        {`Encryption: ${status}`}
      </Button>
    );
  }),
});

export const encryptionStatusItemInjectable = getInjectable({
  id: "cluster-connect",
  injectionToken: statusBarItemInjectionToken,
  // Visibility is handed over as the computed itself and not as its present value, so that the
  // status bar can follow it.
  instantiate: (di) => ({
    Component: EncryptionStatus,
    position: "right" as const,
    isVisible: di.inject(currentClusterIsSpacesClusterInjectable),
  }),
});
