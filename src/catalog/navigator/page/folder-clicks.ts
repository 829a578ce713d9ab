import { runInAction } from "mobx";
import { make } from "#core/container/injectable.ts";
import type { Entity } from "#kube/entities/contracts.ts";
import type { NavigatorNode } from "../contracts.ts";
import { openEntityForUserInjectable, openEntityInjectable } from "./opening.ts";
import { navigatorTreeInjectable } from "./tree.ts";

/** Whether the children of a node show, as far as it has any. */
export const isNodeUnfoldedInjectable = make("is-navigator-node-unfolded", (di) => {
  const { needsOpening } = di.inject(openEntityInjectable);
  const tree = di.inject(navigatorTreeInjectable);

  return ({ id, value }: NavigatorNode): boolean => tree.isOpen(id) && !needsOpening(value);
});

/** Shows the children of a folder, and does what it takes, such as connecting a cluster. */
export const unfoldInjectable = make("unfold-in-navigator", (di) => {
  const tree = di.inject(navigatorTreeInjectable);
  const { needsOpening } = di.inject(openEntityInjectable);
  const openForUser = di.inject(openEntityForUserInjectable);

  return (entity: Entity): void => {
    const { uid } = entity.metadata;

    if (!tree.isOpen(uid)) {
      tree.open(uid);
    } else if (needsOpening(entity)) {
      // It was open when its cluster was last connected.
      void openForUser(entity);
    }
  };
});

/** The second click of a double click would undo the first. */
const isSecondClick = () => window.event instanceof MouseEvent && window.event.detail > 1;

export const clickFolderInjectable = make("click-folder-in-navigator", (di) => {
  const tree = di.inject(navigatorTreeInjectable);
  const isUnfolded = di.inject(isNodeUnfoldedInjectable);
  const { isBeingOpened } = di.inject(openEntityInjectable);
  const unfold = di.inject(unfoldInjectable);

  return (node: NavigatorNode) =>
    runInAction(() => {
      tree.select(node.id);

      if (isSecondClick()) {
        return;
      }

      if (isUnfolded(node) || (tree.isOpen(node.id) && isBeingOpened(node.id))) {
        tree.close(node.id);
      } else {
        unfold(node.value);
      }
    });
});
