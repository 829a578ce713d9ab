/*
 * Connects Torvik to the screens that all clouds share: it lists the clusters as accounts and
 * hands adding and removing to Torvik's own dialogs. The list is computed from the persisted map,
 * so the screens follow changes to it.
 */
import { computed } from "mobx";
import { getCloudAccountsInjectableBunch } from "#clouds/accounts/contracts.ts";
import { getAddingInNavigatorInjectableBunch } from "#clouds/accounts/page/contracts.ts";
import {
  nameOfTorvikCluster,
  torvikAddClusterPlaceholderKind,
  torvikCloud,
  torvikClustersPersistedInjectionToken,
  torvikRootKind,
} from "../contracts.ts";
import { openAddTorvikClusterModalInjectable } from "./modals.tsx";
import { askToRemoveTorvikClusterInjectable } from "./removing.ts";

/** Each cluster is an account for screens that know no cloud by itself. */
export const torvikAccounts = getCloudAccountsInjectableBunch({
  cloud: torvikCloud,
  accounts: {
    consumptions: [torvikClustersPersistedInjectionToken],
    instantiate: (di) => () => {
      const clusters = di.inject(torvikClustersPersistedInjectionToken)();

      // As long as there is no map, the list is empty, so screens need no case of their own for
      // that.
      return computed(() =>
        Array.from(clusters.reactive.current()?.values() ?? [], (cluster) => ({
          id: cluster.clusterId,
          name: nameOfTorvikCluster(cluster),
        })),
      );
    },
  },
  add: {
    instantiate: (di) => () => {
      const openModal = di.inject(openAddTorvikClusterModalInjectable)();

      // The result is dropped with void, since the caller expects no promise to wait for.
      return () => void openModal();
    },
  },
  remove: {
    instantiate: (di) => () => {
      const askToRemove = di.inject(askToRemoveTorvikClusterInjectable)();

      return (account, uiOrigin) => void askToRemove(account, uiOrigin);
    },
  },
});

/**
 * The placeholder kind must be that of the "Add cluster" entity in the main entities, or the
 * navigator's row would not lead to adding.
 */
export const addingTorvikClusters = getAddingInNavigatorInjectableBunch({
  cloud: torvikCloud,
  rootKind: torvikRootKind,
  placeholderKind: torvikAddClusterPlaceholderKind,
  label: "Add cluster",
});
