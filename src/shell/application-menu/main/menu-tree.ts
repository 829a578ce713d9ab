/*
 * Computes the tree of visible menus from the items that features contribute. A root is added to
 * the items, the factory links them by parent id, and the root's children are handed out. Problems
 * end in a warning, not an exception: a missing parent costs only the items below it, any other
 * failure the whole menu.
 */
import { computed } from "mobx";
import { provide } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { type Composite, formatIds } from "#core/utilities/contributions/composite.ts";
import { createCompositeFactory } from "#core/utilities/contributions/composite-factory.ts";
import { isVisible } from "#core/utilities/contributions/contributions.ts";
import { orderByOrderNumber } from "#core/utilities/contributions/order.ts";
import { formatError } from "#core/utilities/errors/error-texts.ts";
import { result } from "#core/utilities/results/result.ts";
import {
  type ApplicationMenuItem,
  applicationMenuItemCompositeInjectionToken,
  applicationMenuItemInjectionToken,
} from "../contracts.ts";

/** What the menus at the top hang under. */
const root = { id: "root", parentId: undefined };

export const applicationMenuItemCompositeInjectable = provide(
  applicationMenuItemCompositeInjectionToken,
  (di) => {
    const items = di.inject(computedInjectManyInjectionToken)(applicationMenuItemInjectionToken);
    const logWarning = di.inject(logWarningInjectionToken);

    const toTree = createCompositeFactory<ApplicationMenuItem | typeof root>({
      getId: ({ id }) => id,
      getParentId: ({ parentId }) => parentId,
      // Runs on the children of one parent. Leaving out an item here also leaves out the branch
      // below it.
      transformChildren: (children) => orderByOrderNumber(children).filter(isVisible),
      // Somebody may contribute to the menu of a feature that is not there.
      handleMissingParentIds: ({ missingParentIds }) => {
        logWarning(
          `[MENU]: cannot render menu item for missing parentIds: ${formatIds(missingParentIds)}`,
        );

        // An ok result lets the factory go on with the items that do have a parent.
        return result.ok();
      },
    });

    return computed(() => {
      // The root must be among the items, or each top-level menu would lack its parent.
      const tree = toTree([root, ...items.get()]);

      if (!tree.isOk) {
        logWarning(`Failed to create application menu composite: ${formatError(tree.error)}`);

        // An empty list clears the menu, for example while two items share the id "view".
        return [];
      }

      // The root has no parent and so can't occur among the children, which makes the narrower
      // type hold.
      return tree.value.children as readonly Composite<ApplicationMenuItem>[];
    });
  },
);
