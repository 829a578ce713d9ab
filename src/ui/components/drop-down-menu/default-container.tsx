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
      {...props}
      $backgroundColor="backgroundSecondary"
      $border={{ width: "xxs", radius: "m" }}
      $width={{ min: "fit" }}
    />
  ),
});
