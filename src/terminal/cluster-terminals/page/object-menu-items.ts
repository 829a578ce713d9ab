/*
 * Offers menu items that open terminals from the menu of a Kubernetes object: a shell or an
 * attachment for a pod, a shell for a node. Each injectable gives a function from object to items,
 * which answers with an empty list for objects of other kinds, so both can be asked about the same
 * object. A click first opens the tab and then leaves the details of the object.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { isNode } from "#kube/kinds/node/node.ts";
import { isPod } from "#kube/kinds/pod/pod.ts";
import {
  kubeObjectMenuItemInjectionToken,
  kubeObjectMenuItemLifecycle,
  leaveDetailsInjectionToken,
} from "#resources/object-menu/contracts.ts";
import { getContainerMenuItems } from "#terminal/container-menu/contracts.ts";
import { LinkIcon, TerminalIcon } from "#ui/components/icons/named-icons.tsx";
import {
  showNodeTerminalTabInjectionToken,
  showPodTerminalTabInjectionToken,
} from "../contracts.ts";

/**
 * For a pod with the running containers "app" and "proxy", the first entry gives the items
 * "pod-shell", "pod-shell-of-app" and "pod-shell-of-proxy". With one container it gives only
 * "pod-shell", and with none that item is disabled.
 */
const kinds = [
  { kubectlCmd: "exec", id: "pod-shell", labelText: "Shell", Icon: TerminalIcon, orderNumber: 810 },
  {
    kubectlCmd: "attach",
    id: "attach-to-pod",
    labelText: "Attach",
    Icon: LinkIcon,
    orderNumber: 820,
  },
] as const;

export const podTerminalMenuItemsInjectable = getInjectable({
  id: "pod-terminal-menu-items",
  injectionToken: kubeObjectMenuItemInjectionToken,
  lifecycle: kubeObjectMenuItemLifecycle,
  instantiate: (di, place) => {
    const showTerminal = di.inject(showPodTerminalTabInjectionToken, place.clusterId);
    const leaveDetails = di.inject(leaveDetailsInjectionToken, place);

    return (object) =>
      isPod(object)
        ? kinds.flatMap(({ kubectlCmd, ...item }) =>
            getContainerMenuItems({
              ...item,
              containers: object.getRunningContainers(),
              onContainer: async (containerName) => {
                await showTerminal({
                  podName: object.getName(),
                  namespace: object.getNs() ?? "default",
                  containerName,
                  kubectlCmd,
                });
                // Runs once the tab is there, so the details stay open when opening it fails.
                await leaveDetails(object);
              },
            }),
          )
        : [];
  },
});

export const nodeShellMenuItemInjectable = getInjectable({
  id: "node-shell-menu-item",
  injectionToken: kubeObjectMenuItemInjectionToken,
  lifecycle: kubeObjectMenuItemLifecycle,
  instantiate: (di, place) => {
    const showTerminal = di.inject(showNodeTerminalTabInjectionToken, place.clusterId);
    const leaveDetails = di.inject(leaveDetailsInjectionToken, place);

    return (object) =>
      isNode(object)
        ? {
            id: "node-shell",
            kind: "action",
            labelText: "Shell",
            Icon: TerminalIcon,
            orderNumber: 810,
            onClick: async () => {
              await showTerminal({ nodeName: object.getName() });
              await leaveDetails(object);
            },
          }
        : [];
  },
});
