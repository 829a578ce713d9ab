/*
 * Turns a key press on the tree into a step of the search, a move of the focus, or an action on
 * the focused row such as unfolding or renaming. The returned handler first drops keys held with
 * Ctrl, Meta or Alt and keys not meant for the tree, then offers the key to the search, and looks
 * it up among the targets if the search has no use for it. The node that a target returns gets the
 * focus.
 */
import type { KeyboardEvent } from "react";
import {
  canRenameEntityInjectionToken,
  startRenamingEntityInjectionToken,
} from "#catalog/entities/contracts.ts";
import { make } from "#core/container/injectable.ts";
import type { NavigatorNode } from "../contracts.ts";
import { clickFolderInjectable, isNodeUnfoldedInjectable } from "./folder-clicks.ts";
import { navigatorSearchInjectable } from "./search.ts";
import { navigatorTreeInjectable } from "./tree.ts";

const rowsOfPage = 15;

/** Moves through the tree as in other trees. */
export const navigatorKeysInjectable = make("navigator-keys", (di) => {
  const tree = di.inject(navigatorTreeInjectable);
  const search = di.inject(navigatorSearchInjectable);
  const clickFolder = di.inject(clickFolderInjectable);
  const isUnfolded = di.inject(isNodeUnfoldedInjectable);
  const canRename = di.inject(canRenameEntityInjectionToken);
  const startRenaming = di.inject(startRenamingEntityInjectionToken);

  /** Where the user begins who comes to the tree by the keyboard. */
  const getStart = () => tree.getById(tree.selectedId) ?? tree.getFirstNode();

  // The index is kept within the visible rows. With 20 rows and the focus on row 10, PageDown asks
  // for 25 and lands on 19, and PageUp asks for -5 and lands on 0.
  const moveBy = (rows: number) => () => {
    const from = tree.getFocusedNode();
    const last = tree.visibleNodes.length - 1;

    return from ? tree.at(Math.min(last, Math.max(0, from.rowIndex + rows))) : getStart();
  };

  const openOrEnter = (node: NavigatorNode | undefined) => {
    if (!node || !tree.isInternal(node)) {
      return undefined;
    }

    // The first press unfolds the folder and names no new target; a press on an unfolded folder
    // goes on to its first child.
    if (!isUnfolded(node)) {
      clickFolder(node);

      return undefined;
    }

    // An unfolded folder may have no children, and then the row below belongs to something else.
    // Comparing the parent keeps the focus from jumping there.
    const next = tree.at(node.rowIndex + 1);

    return next?.parentId === node.id ? next : undefined;
  };

  const closeOrLeave = (node: NavigatorNode | undefined) => {
    if (node && tree.isInternal(node) && isUnfolded(node)) {
      tree.close(node.id);

      return undefined;
    }

    // A leaf or a folded folder has nothing to close, so the focus goes up to its parent.
    return tree.getById(node?.parentId);
  };

  const targets: Readonly<Record<string, () => NavigatorNode | undefined>> = {
    ArrowDown: moveBy(1),
    ArrowUp: moveBy(-1),
    PageDown: moveBy(rowsOfPage),
    PageUp: moveBy(-rowsOfPage),
    Home: () => tree.getFirstNode(),
    End: () => tree.getLastNode(),
    ArrowRight: () => openOrEnter(tree.getFocusedNode() ?? getStart()),
    ArrowLeft: () => closeOrLeave(tree.getFocusedNode()),
    F2: () => {
      const node = tree.getFocusedNode();

      if (node && canRename(node.value)) {
        startRenaming(node.value);
      }

      return undefined;
    },
  };

  /** Whether the key belongs to the search. */
  const searchBy = ({ key }: KeyboardEvent): boolean => {
    const text = search.text.get();

    // A blank alone clicks the row, and a colon opens the command palette.
    if (key.length === 1 && (text || ![" ", ":"].includes(key))) {
      search.search(text + key);

      return true;
    }

    // Without a search text this is falsy, so the arrows fall through to the targets. With one,
    // they step through the matches instead.
    const action =
      text &&
      {
        ArrowDown: search.goToNext,
        ArrowUp: search.goToPrevious,
        Backspace: () => search.search(text.slice(0, -1)),
        Escape: search.end,
      }[key];

    if (action) {
      action();
    }

    return Boolean(action);
  };

  return (event: KeyboardEvent): void => {
    if (event.ctrlKey || event.metaKey || event.altKey || !isMeantForTree(event)) {
      return;
    }

    // A key that the search took still gets a function, one without a target, so that the default
    // of the browser is prevented for it as well.
    const getTarget = searchBy(event) ? () => undefined : targets[event.key];

    if (getTarget) {
      event.preventDefault();
      tree.focus(getTarget()?.id);
    }
  };
});

/** Not what is typed into a field in a row, nor in the menu of one. */
const isMeantForTree = ({ target, currentTarget }: KeyboardEvent) => {
  const element = target as Element;

  return (
    !element.matches("input, textarea") &&
    currentTarget.contains(element) &&
    element.closest('[role="treeitem"], [role="tree"], [role="menu"]')?.role !== "menu"
  );
};
