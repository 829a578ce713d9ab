/*
 * Takes the user to a cluster, either through a picker shown in the palette or through an entry of
 * the palette for each cluster. The picker opens by command, by shortcut and by a button in the
 * toolbar of the navigator. Both ways end in the same select function, which puts the cluster
 * first in a persisted list of recent ones and then navigates. The picker is given its clusters
 * split by that list. A sub-window has no picker of its own: its shortcut brings up the
 * application window and asks it to open one.
 */
import { computed, observable, runInAction } from "mobx";
import { clusterNavigatorItemKind } from "#catalog/clusters/contracts.ts";
import { navigatorToolbarIconsInjectionToken } from "#catalog/navigator/contracts.ts";
import { navigateToNavigatorPlaceInjectionToken } from "#catalog/navigator-items/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { applicationWindowOnly, subWindowOnly } from "#core/container/window-only.ts";
import { getRequestChannel } from "#core/messaging/contracts.ts";
import { isMacInjectable } from "#core/platform/contracts.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { clusterRecordsInjectionToken } from "#kube/clusters/records/contracts.ts";
import {
  applicationWindowId,
  getWindowRequestListenerInjectableBunch,
  requestFromWindowInjectionToken,
} from "#shell/window-messaging/contracts.ts";
import { showApplicationWindowInjectionToken } from "#shell/windows/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { SearchIcon } from "#ui/components/icons/named-icons.tsx";
import {
  getBindingInjectionToken,
  keyboardMouseShortcutInjectionToken,
} from "#ui/components/shortcuts/contracts.ts";
import { onDockViewDestroyInjectionToken } from "#workspace/dock/contracts.ts";
import {
  closeCommandPaletteInjectionToken,
  getCommandInjectableBunch,
  openSelectClusterCommandInjectionToken,
  paletteSourceInjectionToken,
  showInCommandPaletteInjectionToken,
} from "../contracts.ts";
import { ClusterPicker } from "./cluster-picker.tsx";
import { recentCommandsInjectable } from "./entries.ts";

const maxRecentClusters = 5;

/** The ids of the clusters that the user selected last, the latest first. */
export const recentClustersInjectable = make("recently-selected-clusters", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["command-palette", "recent-clusters"],
    observable.array<string>([], { deep: false }),
  ),
);

/**
 * Shared by the palette entries and the clean-up below, which finds a cluster among the recent
 * commands only if both build the same id.
 */
const toCommandId = (clusterId: string) => `cluster:${clusterId}`;

export const forgetGoneClusterInPaletteInjectable = getInjectable({
  id: "forget-gone-cluster-in-command-palette",
  injectionToken: onDockViewDestroyInjectionToken,
  // Both lists are awaited first, because an action covers synchronous code only. The two removals
  // then reach observers as one change. Removing an id that is not in a list does nothing, so
  // views that are not clusters do no harm here.
  instantiate: (di) => async (clusterId) => {
    const ids = await di.inject(recentClustersInjectable).promise();
    const commandIds = await di.inject(recentCommandsInjectable).promise();
    runInAction(() => {
      ids.remove(clusterId);
      commandIds.remove(toCommandId(clusterId));
    });
  },
});

export const clustersToSelectInjectable = make("clusters-to-select", (di) => {
  const clusters = di.inject(clusterRecordsInjectionToken);
  const recent = di.inject(recentClustersInjectable);

  return computed(() => {
    // There may be no current value, which counts as an empty list: all clusters are then among
    // those not recently selected.
    const recentIds = [...(recent.reactive.current() ?? [])];

    // The recent ones keep the order of their use, the others that of the records. An id without a
    // record is dropped: with b, x, a as recent ids and records for a, b and c, the result is b, a
    // and c apart from them.
    return {
      recentlySelectedClusters: recentIds.flatMap(
        (recentId) => clusters.get().find(({ id }) => id === recentId) ?? [],
      ),
      notRecentlySelectedClusters: clusters.get().filter(({ id }) => !recentIds.includes(id)),
    };
  });
});

/** Shows a cluster in the navigator, and connects it. */
export const selectClusterInjectable = make("select-cluster", (di) => {
  const recent = di.inject(recentClustersInjectable);
  const navigate = di.inject(navigateToNavigatorPlaceInjectionToken);

  return async (clusterId: string) => {
    const ids = await recent.promise();
    // Moves the cluster to the front without a duplicate. With a, b, c, d, e in the list,
    // selecting c gives c, a, b, d, e, and selecting a new f gives f, a, b, c, d, where e falls
    // out at the limit of five.
    runInAction(() =>
      ids.replace([clusterId, ...ids.filter((id) => id !== clusterId)].slice(0, maxRecentClusters)),
    );
    // Comes after the list is updated, so the cluster counts as recent even if navigating fails.
    // The focus is asked for here because the entries of clusters are not marked as views, for
    // which the palette would move it.
    await navigate({
      kind: clusterNavigatorItemKind as string,
      ids: [clusterId],
      activate: true,
      takesFocus: true,
    });
  };
});

export const clusterDisplayNameOfInjectable = make("cluster-display-name-of", (di) =>
  di.injectFactory(clusterDisplayNameInjectionToken),
);

export const clustersInPaletteInjectable = getInjectable({
  id: "clusters-in-command-palette",
  injectionToken: paletteSourceInjectionToken,
  instantiate: (di) => {
    const clusters = di.inject(clusterRecordsInjectionToken);
    const getName = di.inject(clusterDisplayNameOfInjectable);
    const select = di.inject(selectClusterInjectable);

    return {
      orderNumber: 40,
      // Unlike the entries for tabs and preferences, these are computed from observables, so
      // clusters that come, go or get another name change the list while the palette is open.
      getEntries: () =>
        computed(() =>
          clusters.get().map(({ id }) => {
            const name = getName(id).get();

            // A cluster named "staging" gets the title "Cluster: staging" and the aliases
            // "context" and "staging". An empty name is left out of the aliases.
            return {
              id: toCommandId(id),
              title: `Cluster: ${name}`,
              aliases: ["context", ...(name ? [name] : [])],
              run: () => select(id),
            };
          }),
        ),
    };
  },
});

/**
 * Defined once for the module, so its identity stays the same. Asking for the picker while it is
 * shown sets the same component again, and nothing is mounted anew.
 */
const ClusterPickerOfWindow = () => (
  <ClusterPicker
    clusters={useInject(clustersToSelectInjectable)}
    clusterDisplayName={useInject(clusterDisplayNameOfInjectable)}
    selectCluster={useInject(selectClusterInjectable)}
    closeCommandPalette={useInject(closeCommandPaletteInjectionToken)}
  />
);

export const openSelectClusterCommandInjectable = provide(
  openSelectClusterCommandInjectionToken,
  (di) => {
    const show = di.inject(showInCommandPaletteInjectionToken);

    return () => show(ClusterPickerOfWindow);
  },
);

/**
 * The keys here are only text. The shortcut itself is bound below and the tooltip of the button
 * spells it once more, so a change has to be made in all three.
 */
export const selectClusterCommandBunch = getCommandInjectableBunch({
  id: "select-cluster-command",
  title: "Cluster: Select...",
  keys: "Ctrl+K",
  action: {
    consumptions: [openSelectClusterCommandInjectionToken],
    // When chosen in the palette, this runs after the palette has closed, and opens it again with
    // the picker.
    instantiate: (di) => () => di.inject(openSelectClusterCommandInjectionToken)(),
  },
});

/**
 * One binding for both shortcuts below, so that application windows and sub-windows answer to the
 * same keys.
 */
export const selectClusterBindingInjectable = make("select-cluster-binding", (di) =>
  di.inject(getBindingInjectionToken)({
    darwin: { command: true, shift: false, code: "KeyK" },
    linuxOrWindows: { ctrl: true, shift: false, code: "KeyK" },
  }),
);

export const selectClusterShortcutInjectable = getInjectable({
  id: "select-cluster-shortcut",
  injectionToken: keyboardMouseShortcutInjectionToken,
  tags: [applicationWindowOnly],
  instantiate: (di) => ({
    binding: di.inject(selectClusterBindingInjectable),
    invoke: () => di.inject(openSelectClusterCommandInjectionToken)(),
  }),
});

const selectClusterChannel = getRequestChannel("select-cluster");

/** As the key for the palette does: whoever goes on there would be at another cluster than he has typed. */
export const selectClusterFromSubWindowShortcutInjectable = getInjectable({
  id: "select-cluster-from-sub-window-shortcut",
  injectionToken: keyboardMouseShortcutInjectionToken,
  tags: [subWindowOnly],
  instantiate: (di) => ({
    binding: di.inject(selectClusterBindingInjectable),
    // The order matters: the window is shown first and that is awaited, so the picker opens in a
    // window that the user has before him.
    invoke: async () => {
      await di.inject(showApplicationWindowInjectionToken)();
      await di.inject(requestFromWindowInjectionToken)(applicationWindowId, selectClusterChannel);
    },
  }),
});

/**
 * The receiving end of the shortcut above. It opens the picker in the application window, just as
 * the shortcut there does.
 */
export const selectClusterFromSubWindowListener = getWindowRequestListenerInjectableBunch({
  id: "select-cluster",
  channel: selectClusterChannel,
  windows: ["application"],
  handler: {
    consumptions: [openSelectClusterCommandInjectionToken],
    instantiate: (di) => () => async () => di.inject(openSelectClusterCommandInjectionToken)()(),
  },
});

const SelectClusterButton = () => {
  const open = useInject(openSelectClusterCommandInjectionToken);
  const isMac = useInject(isMacInjectable);

  return (
    <SearchIcon
      $size="l"
      $interactive
      aria-label="Find a cluster"
      $tooltip={`Find a cluster ${isMac ? "⌘" : "Ctrl+"}K`}
      $onClick={open}
    />
  );
};

export const selectClusterButtonInjectable = getInjectable({
  id: "select-cluster-button",
  injectionToken: navigatorToolbarIconsInjectionToken,
  instantiate: () => ({ id: "select-cluster", orderNumber: 10, Component: SelectClusterButton }),
});
