import { getInjectableComponent2 } from "#core/container/components/injectable-component.tsx";
import { Ul } from "#ui/elements/elements.ts";
import { DefaultDropDownMenuContainer } from "./contracts.ts";

export const DefaultDropDownMenuContainerComponent = getInjectableComponent2({
  id: "default-drop-down-menu-container",
  injectionToken: DefaultDropDownMenuContainer,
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
