/*
 * Offers a button that opens Argo CD's own pages through a port forward. The button looks up the
 * server's service in the cluster and, on a click, hands it to the opener. That one works out
 * protocol and port, reuses or creates a forward, and opens the browser once the forward is
 * active. A forward that does not become active ends in a notification.
 */
import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import {
  isSameTarget,
  openPortForwardInjectionToken,
  portForwardStoreInjectionToken,
  showErrorPortForwardingNotificationInjectionToken,
} from "#helm/port-forwards/contracts.ts";
import { configMapKindBunch } from "#kube/kinds/config-map/config-map.ts";
import { declareIndex } from "#kube/kinds/declare-index.ts";
import { type Service, serviceStoreInjectionToken } from "#kube/kinds/service/service.ts";
import { PlainButton } from "#ui/components/buttons/action-buttons.tsx";
import { OpenInNewIcon } from "#ui/components/icons/named-icons.tsx";

/** The service in front of Argo CD's own pages. */
export const argoServer = declareIndex({
  id: "argo-server",
  names: [],
  stores: [serviceStoreInjectionToken],
  find: ([services]) => services.items.find((service) => service.getName() === "argocd-server"),
});

export const openArgoCdInjectable = getInjectable({
  id: "open-argo-cd",
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // One opener per cluster id, as the forwards, the notifications and the config maps belong to a
  // cluster.
  instantiate: (di, clusterId: string) => {
    const store = di.inject(portForwardStoreInjectionToken, clusterId);
    const openInBrowser = di.inject(openPortForwardInjectionToken);
    const showFailure = di.inject(showErrorPortForwardingNotificationInjectionToken, clusterId);
    const getConfigMap = di.inject(configMapKindBunch.getResourceInjectionToken, clusterId);

    /** Unless it is told to leave encryption to others, it speaks HTTPS on all ports. */
    const getProtocol = async (namespace: string | undefined) => {
      // Read anew on each click, so a changed setting counts the next time. A failed read or a
      // missing key means HTTPS.
      const settings = await getConfigMap({ desc: { name: "argocd-cmd-params-cm", namespace } });

      return settings.isOk && settings.value.data?.["server.insecure"] === "true"
        ? "http"
        : "https";
    };

    return async (service: Service): Promise<void> => {
      const namespace = service.getNs();
      const protocol = await getProtocol(namespace);
      const ports = service.getPorts();
      // Prefers the port named after the protocol, then the first port, then 443. With "http" on
      // 80 and "https" on 443, an insecure server gives 80.
      const { port = 443 } = ports.find(({ name }) => name === protocol) ?? ports[0] ?? {};
      // Identifies the forward in the search, on adding and when asking for a failure, so these
      // must all get the same values.
      const target = {
        kind: "service",
        namespace: namespace ?? "",
        name: service.getName(),
        port,
      };

      try {
        // An active forward is used as it is and a stopped one is started again, so repeated
        // clicks add no second forward for the same target.
        const saved = store.items.find((item) => isSameTarget(item, target));
        const forward =
          saved?.status === "Active"
            ? saved
            : await (saved
                ? store.start(saved)
                : store.add({ ...target, forwardPort: 0, protocol }));

        // Starting or adding may also resolve with a forward that is not active, so the status is
        // checked again before the browser opens.
        if (forward.status === "Active") {
          await openInBrowser(forward);
        } else {
          showFailure(store.getFailure(target) ?? "The port of Argo CD could not be forwarded.");
        }
      } catch (error) {
        showFailure(formatUnknownError(error));
      }
    };
  },
});

/** Leads to Argo CD's own pages, which are reached through the cluster. */
export const OpenArgoCdButton = observer(({ clusterId }: { readonly clusterId: string }) => {
  const getServer = useInject(argoServer.forInjectionToken, { clusterId });
  const open = useInject(openArgoCdInjectable, clusterId);
  // Read inside the observer, so the button appears and goes with the service.
  const server = getServer({}).get();

  return (
    server && (
      <PlainButton Icon={OpenInNewIcon} $height="3xl" $onClick={() => open(server)}>
        Open Argo CD
      </PlainButton>
    )
  );
});
