/*
 * Provides what other features can ask of the navigator, from opening and revealing a node to
 * marking the one that is in front. Opening, watching and revealing hand out their function after
 * the open nodes have loaded, so a caller cannot act on them before. Revealing a new entity builds
 * on plain revealing: it waits for the entity to exist, then has its row scrolled to and selected.
 */
import { action, computed, runInAction, when } from "mobx";
import { provide } from "#core/container/injectable.ts";
import { waitUntilDefined } from "#core/utilities/reactive/wait-until-defined.ts";
import { entitiesWithKindInjectionToken, entityApiVersion } from "#kube/entities/contracts.ts";
import {
  isSubTreeRootInjectionToken,
  markInNavigatorInjectionToken,
  type NavigatorNode,
  onNavigatorFolderClickInjectionToken,
  openNavigatorNodeInjectionToken,
  revealInNavigatorInjectionToken,
  revealNewEntityInjectionToken,
  startWatchingForChildrenInjectionToken,
  subTreeInjectionToken,
} from "../contracts.ts";
import { clickFolderInjectable } from "./folder-clicks.ts";
import { drilledPathInjectable, openNodesInjectable, watchedNodesInjectable } from "./state.ts";
import { navigatorSubTreeInjectable, navigatorTreeInjectable } from "./tree.ts";

// What the navigator does for others, once it is known what the user had open

export const openNavigatorNodeInjectable = provide(openNavigatorNodeInjectionToken, async (di) => {
  const { openNodes, untilLoaded } = di.inject(openNodesInjectable);
  const tree = di.inject(navigatorTreeInjectable);
  await untilLoaded();

  // One action for both changes, so that reactions run once and do not see the tree and the set
  // disagree.
  return (uid: string) =>
    runInAction(() => {
      tree.open(uid);
      // Its row may not show yet.
      openNodes.add(uid);
    });
});

export const startWatchingForChildrenInjectable = provide(
  startWatchingForChildrenInjectionToken,
  async (di) => {
    const { watch } = di.inject(watchedNodesInjectable);
    const { openNodes, untilLoaded } = di.inject(openNodesInjectable);
    await untilLoaded();

    return (uid: string) => {
      // The watching begins right away, as watch is called while the arguments are evaluated. What
      // it returns stops the watching, and runs once the node is open, or at once if it is open
      // already.
      when(() => openNodes.has(uid), watch(uid));
    };
  },
);

export const revealInNavigatorInjectable = provide(revealInNavigatorInjectionToken, async (di) => {
  const tree = di.inject(navigatorTreeInjectable);
  await di.inject(openNodesInjectable).untilLoaded();

  return async (uid: string, select = false) => {
    // Selecting and focusing wait until the scrolling has finished.
    await tree.scrollTo(uid, "center");

    if (select) {
      tree.select(uid);

      // After a dialog the focus is nowhere, or on the row that is beside one that has gone. Who works elsewhere
      // keeps it.
      if (document.activeElement?.matches('body, [role="treeitem"]')) {
        tree.focus(uid);
      }
    }
  };
});

const timeToAppear = 10_000;

export const revealNewEntityInjectable = provide(
  revealNewEntityInjectionToken,
  (di) => async (kind, id) => {
    const entities = di.inject(entitiesWithKindInjectionToken, {
      apiVersion: entityApiVersion,
      kind,
    });
    // Waits up to ten seconds for an entity with this id to be listed. If none comes, the caller
    // gets undefined and nothing is revealed.
    const found = await waitUntilDefined(
      () => entities.get().find(({ metadata }) => metadata.id === id),
      { signal: AbortSignal.timeout(timeToAppear) },
    );

    if (!found.isOk) {
      return undefined;
    }

    const { uid } = found.value.metadata;
    const reveal = await di.inject(revealInNavigatorInjectionToken);
    await reveal(uid, true);

    return uid;
  },
);

export const onNavigatorFolderClickInjectable = provide(
  onNavigatorFolderClickInjectionToken,
  async (di) => di.inject(clickFolderInjectable),
);

export const subTreeInjectable = provide(subTreeInjectionToken, async (di) =>
  di.inject(navigatorSubTreeInjectable),
);

export const isSubTreeRootInjectable = provide(isSubTreeRootInjectionToken, (di) => {
  const { isLoaded } = di.inject(openNodesInjectable);
  const drilledPath = di.inject(drilledPathInjectable);

  // Gives undefined until the open nodes have loaded, which tells "not known yet" from "not the
  // root". With A and then B on the drilled path, the node of B alone passes.
  return computed(() => {
    const uid = drilledPath.get().at(-1)?.metadata.uid;

    return isLoaded.get() ? ({ id }: NavigatorNode) => id === uid : undefined;
  });
});

export const markInNavigatorInjectable = provide(markInNavigatorInjectionToken, (di) => {
  const tree = di.inject(navigatorTreeInjectable);
  // The uid of the latest mark, by which clearing knows whether the selection is still its own.
  // Marking "a" selects it; if "b" is selected afterwards, marking undefined leaves "b" alone,
  // whereas an untouched "a" would be deselected.
  let marked: string | undefined;

  return action((uid) => {
    // Another row may have led to what is in front now, and stays the selected one.
    if (uid !== undefined || tree.selectedId === marked) {
      tree.selectedId = uid;
    }

    marked = uid;
  });
});
