/*
 * Draws one port of a pod or service as a link and a button, through which the user starts, opens
 * and removes its forward. The two injectables at the end turn a container port or a service port
 * into the target that the row works on. A click goes through `forward` or `remove` to the store
 * of the cluster, and the saved item found there by target decides what the button says and does
 * next. Both run inside `waitFor`, which blocks the row meanwhile and keeps failures from reaching
 * the click handler.
 */
import { observer } from "mobx-react";
import { useState } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, provide } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { formatServicePort } from "#kube/kinds/service/service.ts";
import {
  podContainerPortComponentInjectionToken,
  serviceDetailsPortComponentInjectionToken,
} from "#resources/details/items/contracts.ts";
import { Button } from "#ui/components/buttons/button.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { Div, Button as LinkButton } from "#ui/elements/elements.ts";
import {
  isSameTarget,
  openPortForwardDialogInjectionToken,
  openPortForwardInjectionToken,
  type PortForwardRecord,
  type PortForwardTarget,
  portForwardStoreInjectionToken,
  showAboutPortForwardingNotificationInjectionToken,
  showErrorPortForwardingNotificationInjectionToken,
} from "../contracts.ts";
import { describeFailedStart } from "./failed-start.ts";

type Wish = {
  readonly openInBrowser: boolean;
  /** Any port, or that which is forwarded already, where it is not a number. */
  readonly desiredPort?: number;
  /**
   * Without one, the protocol predicted from the name of the port is taken.
   */
  readonly protocol?: string | undefined;
};

/** A port of a pod or service, which can be forwarded. */
const PortRow = observer(
  ({
    clusterId,
    target,
    label,
    protocol: predictedProtocol,
  }: {
    readonly clusterId: string;
    readonly target: PortForwardTarget;
    readonly label: string;
    readonly protocol: string;
  }) => {
    const store = useInject(portForwardStoreInjectionToken, clusterId);
    const openDialog = useInject(openPortForwardDialogInjectionToken);
    const open = useInject(openPortForwardInjectionToken);
    const showAbout = useInject(showAboutPortForwardingNotificationInjectionToken, clusterId);
    const showFailure = useInject(showErrorPortForwardingNotificationInjectionToken, clusterId);
    const showError = useInject(showErrorNotificationInjectionToken);
    const logError = useInject(logErrorInjectionToken);
    const [isWaiting, setIsWaiting] = useState(false);
    // A disabled forward is found too, so `saved` alone does not mean that the port is being
    // forwarded.
    const saved = store.items.find((item) => isSameTarget(item, target));
    const isActive = saved?.status === "Active";

    // Dims the row and shuts out the pointer while the work runs, so that a second click cannot
    // start it again. A rejection ends in the log, and the promise given back still resolves.
    const waitFor = async (work: () => Promise<void>) => {
      setIsWaiting(true);

      try {
        await work();
      } catch (error) {
        logError("Failed to change a port forward", error, target);
      } finally {
        setIsWaiting(false);
      }
    };

    // What is wanted counts only where nothing is saved. An active forward is given back as it is,
    // and a disabled one starts with its saved port and protocol.
    const start = (wanted: PortForwardRecord): Promise<PortForwardRecord> => {
      if (!saved) {
        return store.add(wanted);
      }

      return isActive ? Promise.resolve(saved) : store.start(saved);
    };

    const forward = ({ openInBrowser, desiredPort = 0, protocol = predictedProtocol }: Wish) =>
      waitFor(async () => {
        // Has to be read before the start, since adding puts the new forward into the same list.
        const isFirst = store.items.length === 0;
        // A port that is not a number, such as NaN from an empty field, becomes 0 here, which asks
        // for any port.
        const forwarded = await start({ ...target, forwardPort: desiredPort || 0, protocol });

        // The store resolves with a disabled record when the request fails, so the status has to
        // be looked at, not just a rejection.
        if (forwarded.status !== "Active") {
          showFailure(describeFailedStart(store, target));

          return;
        }

        if (openInBrowser) {
          await open(forwarded);
        }

        if (isFirst) {
          showAbout();
        }
      });

    const remove = (portForward: PortForwardRecord) =>
      waitFor(async () => {
        // Caught here to tell the user, so `waitFor` does not log it. A forward that merely fails
        // to stop does not come here: the store removes it all the same.
        try {
          await store.remove(portForward);
        } catch {
          showError(
            `Error occurred stopping the port-forward from port ${portForward.forwardPort}.`,
            { clusterId },
          );
        }
      });

    const act = () =>
      saved
        ? remove(saved)
        : openDialog({
            clusterId,
            portForward: { ...target, forwardPort: 0, protocol: predictedProtocol },
            openInBrowser: true,
            // Only the protocol is taken from the dialog's record. The target remains that of the
            // row.
            onSubmit: ({ portForward: { protocol }, ...wish }) => forward({ ...wish, protocol }),
          });

    return (
      <Div
        $flex={{ verticalAlign: "center", gap: "s" }}
        $style={isWaiting ? { opacity: 0.5, pointerEvents: "none" } : {}}
      >
        <LinkButton
          $color="link"
          title="Open in a browser"
          $onClick={() => forward({ openInBrowser: true })}
        >
          {label}
        </LinkButton>
        <Button
          primary
          $height="l"
          $padding={{ horizontal: "xs", vertical: "zero" }}
          label={saved ? (isActive ? "Stop/Remove" : "Remove") : "Forward..."}
          $onClick={act}
        />
        {isWaiting && <Spinner $size="s" />}
      </Div>
    );
  },
);

/**
 * Only the exact name counts: "https" gives https, while "https-web" or no name gives http.
 */
const predictProtocol = (name: string | undefined) => (name === "https" ? "https" : "http");

/**
 * A port named "web" with number 8080 is labelled "web: 8080/TCP", and one without a name
 * "8080/TCP".
 */
export const podContainerPortInjectable = provide(
  podContainerPortComponentInjectionToken,
  () =>
    ({ clusterId, pod, port: { name, containerPort, protocol = "TCP" } }) => (
      <PortRow
        clusterId={clusterId}
        target={{
          kind: "pod",
          namespace: pod.getNs() ?? "",
          name: pod.getName(),
          port: containerPort,
        }}
        label={`${name ? `${name}: ` : ""}${containerPort}/${protocol}`}
        protocol={predictProtocol(name)}
      />
    ),
);

export const serviceDetailsPortInjectable = getInjectable({
  id: "service-details-port",
  injectionToken: serviceDetailsPortComponentInjectionToken,
  instantiate:
    () =>
    ({ clusterId, service, port }) => (
      <PortRow
        clusterId={clusterId}
        target={{
          kind: "service",
          namespace: service.getNs() ?? "",
          name: service.getName(),
          port: port.port,
        }}
        label={formatServicePort(port)}
        protocol={predictProtocol(port.name)}
      />
    ),
});
