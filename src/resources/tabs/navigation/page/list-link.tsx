/*
 * Renders the link to a list of a kind: a click navigates there, and a right-click opens the menu
 * registered for such links, with the same list as its data.
 */
import { getInjectableComponent2 } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { dropDownMenu } from "#ui/components/drop-down-menu/contracts.ts";
import { Button } from "#ui/elements/elements.ts";
import {
  KubeResourceListLink,
  kubeResourceListLinkMenuKind,
  navigateToKubeResourceListInjectionToken,
} from "../contracts.ts";

export const KubeResourceListLinkComponent = getInjectableComponent2({
  id: "kube-resource-list-link-component",
  injectionToken: KubeResourceListLink,
  // Taking children out leaves only the navigation parameters in list, so no React nodes reach the
  // navigation or the menu.
  Component: ({ children, ...list }) => {
    const navigate = useInject(navigateToKubeResourceListInjectionToken);

    return (
      <Button
        role="link"
        $color="link"
        $textAlign="left"
        $dropDownMenu={dropDownMenu(kubeResourceListLinkMenuKind, {
          openOn: "right-click",
          data: list,
        })}
        $onClick={() => navigate(list)}
      >
        {children}
      </Button>
    );
  },
});
