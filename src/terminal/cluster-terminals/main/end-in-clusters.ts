import { reaction } from "mobx";
import { closeApplicationInjectionToken } from "#core/application/contracts.ts";
import { instantiationDecoratorToken } from "#core/container/extension-tokens.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { waitAtMost } from "#core/utilities/promises/wait-at-most.ts";
import {
  beforeClusterDisconnectsInjectionToken,
  onClusterConnectedInjectionToken,
} from "#kube/clusters/connecting/contracts.ts";
import { clusterConnectionStatusInjectionToken } from "#kube/clusters/contracts.ts";
import { containerShellsInjectable } from "./container-shell.ts";
import { lastingShellsInjectable } from "./lasting-shell.ts";
import {
  openNodeShellPodsInjectable,
  removeLeftNodeShellPodsInjectable,
} from "./node-shell/open-pods.ts";

/** In milliseconds, for each of two steps. */
const longestStep = 3_000;

/** Ends what terminals have running in a cluster, or in all: the shells, then the pods that some had to get there. */
export const endShellsInClustersInjectable = make("end-shells-in-clusters", (di) => {
  const shells = di.inject(lastingShellsInjectable);
  const pods = di.inject(openNodeShellPodsInjectable);

  return async (clusterId?: string) => {
    const isMeant = (each: { readonly clusterId: string }) =>
      clusterId === undefined || each.clusterId === clusterId;
    const ofShells = [...shells].filter(isMeant).map(({ end }) => end());
    await waitAtMost(longestStep, Promise.all(ofShells));
    const ofPods = [...pods.values()].filter(isMeant).map(({ remove }) => remove());
    await waitAtMost(longestStep, Promise.all(ofPods));
  };
});

export const endShellsBeforeDisconnectInjectable = getInjectable({
  id: "end-shells-before-disconnect",
  injectionToken: beforeClusterDisconnectsInjectionToken,
  instantiate: (di) => di.inject(endShellsInClustersInjectable),
});

/** They end before the application closes, since that ends the ways to their clusters. */
export const endShellsBeforeCloseInjectable = getInjectable({
  id: "end-shells-before-close",
  injectionToken: instantiationDecoratorToken.for(closeApplicationInjectionToken),
  instantiate: () => (instantiate) => (di) => {
    const close = instantiate(di);
    const endShells = di.inject(endShellsInClustersInjectable);

    return async () => {
      await endShells();
      await close();
    };
  },
});

/** Ostrel may have been killed, or the cluster out of reach, when terminals ended. */
export const endWhatIsLeftInClustersInjectable = getInjectable({
  id: "end-what-is-left-in-clusters",
  injectionToken: onClusterConnectedInjectionToken,
  instantiate: (di) => (clusterId) => {
    const status = di.inject(clusterConnectionStatusInjectionToken, clusterId);

    reaction(
      () => status.get(),
      (current, _, following) => {
        if (current === "access-granted") {
          void di.inject(containerShellsInjectable, clusterId).endLeft();
          void di.inject(removeLeftNodeShellPodsInjectable)(clusterId);
        } else if (current === "disconnected") {
          following.dispose();
        }
      },
      { fireImmediately: true },
    );
  },
});
