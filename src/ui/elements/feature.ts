/*
 * Registers what the elements share: the modules that keep track of dragging, focus, hovering and
 * keyboard navigation, and next to them single injectables and stylesheets. It does nothing but
 * register.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { clicksAroundStylesheet } from "./clicks-around.ts";
import * as draggedItems from "./drag/dragged-items.ts";
import * as focusedItems from "./focus/focused-items.ts";
import * as keyboardNavigation from "./focus/keyboard-navigation.ts";
import { focusOutlineStylesheet } from "./focus-outline.ts";
import * as hoveredItems from "./hover/hovered-items.ts";
import { onRightTriggerInjectable } from "./on-right-trigger.ts";
import { anchorNameStylesheet } from "./plugins/anchor.tsx";
import { tooltipDelayInjectable } from "./plugins/tooltip.tsx";
import { pluginStylesheets } from "./plugins.ts";

/** Brings the styles of the elements into the page. Whoever draws with elements depends on it. */
export const elementComponentFeature = getFeature({
  id: "element-component",
  // These modules are passed whole, so what they export need not be named here.
  register: (di) => {
    registerInjectablesFromModules(di, [
      draggedItems,
      focusedItems,
      hoveredItems,
      keyboardNavigation,
    ]);
    // Named one by one, except for the styles of the plugins: those come as a list, and one added
    // to that list is registered without a change here.
    di.register(
      onRightTriggerInjectable,
      tooltipDelayInjectable,
      clicksAroundStylesheet,
      focusOutlineStylesheet,
      anchorNameStylesheet,
      ...pluginStylesheets,
    );
  },
  dependencies: [varsFeature],
});
