/*
 * Supplies the usual panel of a menu, a scrolling list, and its styles, which find it by its role
 * and the rows by class names set in the row component.
 */
import { getInjectableComponent2 } from "#core/container/components/injectable-component.tsx";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { Ul } from "#ui/elements/elements.ts";
import { DefaultDropDownMenuContainer } from "./contracts.ts";

export const DefaultDropDownMenuContainerComponent = getInjectableComponent2({
  id: "default-drop-down-menu-container",
  injectionToken: DefaultDropDownMenuContainer,
  // Rows arrive as children, so the items are taken out and not passed to the list. What stands
  // after the spread wins over a caller's props, while height and overflow can be replaced.
  Component: ({ items: _, ...props }) => (
    <Ul
      role="menu"
      $boxShadow
      $overflow={{ y: "auto" }}
      // What there is beside its anchor, unless that is so little that the other side suits it better.
      $style={{ maxHeight: "max(100% - 12px, 200px)" }}
      {...props}
      $backgroundColor="backgroundSecondary"
      $border={{ width: "xxs", radius: "m" }}
      $width={{ min: "fit" }}
    />
  ),
});

export const dropDownMenuStylesheet = asStylesheet({
  id: "ui/components/drop-down-menu",
  css: `
/* Not as what it opens from, which may be a heading. */
[role="menu"] { font-weight: 500; }

/* Where others have an icon, the texts of all rows begin below each other. */
[role="menu"]:has(> .withIcon) > .DropDownMenuItemRow:not(.withIcon)::before {
  flex: none;
  width: 16px;
  content: "";
}
`,
});
