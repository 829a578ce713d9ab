import { runInAction } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
import type { NavigatorNode } from "../contracts.ts";
import { openEntityForUserInjectable, openEntityInjectable } from "./opening.ts";
import { navigatorTreeInjectable } from "./tree.ts";

/** Whether the children of a node show, as far as it has any. */
export const isNodeUnfoldedInjectable = getInjectable({
  id: "is-navigator-node-unfolded",
  instantiate: (di) => {
    const { needsOpening } = di.inject(openEntityInjectable);
    const tree = di.inject(navigatorTreeInjectable);

    return ({ id, value }: NavigatorNode): boolean => tree.isOpen(id) && !needsOpening(value);
  },
});

export const clickFolderInjectable = getInjectable({
  id: "click-folder-in-navigator",
  instantiate: (di) => {
    const tree = di.inject(navigatorTreeInjectable);
    const isUnfolded = di.inject(isNodeUnfoldedInjectable);
    const { isBeingOpened } = di.inject(openEntityInjectable);
    const openForUser = di.inject(openEntityForUserInjectable);

    return (node: NavigatorNode) =>
      runInAction(() => {
        tree.select(node.id);

        if (!tree.isOpen(node.id)) {
          tree.open(node.id);
        } else if (isUnfolded(node) || isBeingOpened(node.id)) {
          tree.close(node.id);
        } else {
          // It was open when its cluster was last connected.
          void openForUser(node.value);
        }
      });
  },
});
