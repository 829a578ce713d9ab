/*
 * Runs the teller of cluster states against two observable boxes, one for the catalog and one for
 * the status, and looks at the last message sent. The order of the two changes is the point: the
 * cluster leaves first and is disconnected afterwards, and windows must still hear of it.
 */
import { computed, observable, runInAction } from "mobx";
import { expect, it, vi } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { withAutoDisposeInjectionToken } from "#core/graceful-close/contracts.ts";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
import {
  type ClusterConnectionStatus,
  clusterStateInjectionToken,
  clusterStateSyncChannel,
  clustersInjectionToken,
  type KubeconfigContext,
} from "#kube/clusters/contracts.ts";
import { substitute } from "#testing/overrides.ts";
import { tellClusterStatesInjectable } from "./tell-windows.ts";

it("tells windows that a cluster is disconnected which has left the catalog before", () => {
  const clusters = observable.box<readonly (readonly [string, KubeconfigContext])[]>([
    ["only", { kubeConfigPath: "/config", contextName: "only" }],
  ]);
  const status = observable.box<ClusterConnectionStatus>("access-granted");
  const sendMessage = vi.fn();
  const di = createContainer("main");
  di.register(tellClusterStatesInjectable);
  substitute(di, clustersInjectionToken, clusters);
  // Hands the start function back unwrapped, so run() starts the autorun at once and nothing
  // disposes of it.
  substitute(di, withAutoDisposeInjectionToken, (start) => start);
  substitute(di, sendMessageToChannelInjectionToken, sendMessage);
  substitute(
    di,
    clusterStateInjectionToken,
    computed(() => ({
      status: status.get(),
      allowedNamespaces: undefined,
      knownResources: [],
      resourcesToShow: [],
      isAdmin: false,
      isGlobalWatchEnabled: false,
    })),
  );
  di.inject(tellClusterStatesInjectable).run();

  // Two actions, so that the autorun runs in between with an empty catalog. In one action it would
  // see both changes together, and the late disconnect would not be tried.
  runInAction(() => clusters.set([]));
  runInAction(() => status.set("disconnected"));

  expect(sendMessage).toHaveBeenLastCalledWith(
    clusterStateSyncChannel,
    expect.objectContaining({ state: expect.objectContaining({ status: "disconnected" }) }),
  );
});
