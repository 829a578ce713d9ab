/*
 * Draws the button that adds kubeconfigs. Its click belongs to the registered handlers that are
 * enabled at the moment, and if there are none, it opens the menu for adding kubeconfigs instead.
 */
import { observer } from "mobx-react";
import { addKubeconfigsMenuKind } from "#catalog/clusters/contracts.ts";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { dropDownMenu } from "#ui/components/drop-down-menu/contracts.ts";
import { AddIcon } from "#ui/components/icons/named-icons.tsx";
import { onAddKubeconfigsButtonClickInjectionToken } from "./contracts.ts";

export const AddKubeconfigsButton = getInjectableComponent({
  id: "add-kube-configs-button-component",
  Component: observer(() => {
    // Both the list and each `enabled` are read while rendering inside `observer`, so the button
    // changes over as soon as a handler is registered or switched on or off.
    const handlers = useInject(computedInjectManyInjectionToken)(
      onAddKubeconfigsButtonClickInjectionToken,
    )
      .get()
      .filter(({ enabled }) => enabled.get())
      .map(({ handler }) => handler);

    const onClick = () => {
      for (const handle of handlers) {
        handle();
      }
    };

    // Gets either the click or the menu, never both: a single enabled handler is enough to replace
    // the menu.
    return (
      <AddIcon
        $size="s"
        $interactive
        aria-label="Add Kubeconfigs"
        $tooltip={{ contentText: "Add Kubeconfigs", position: "right" }}
        {...(handlers.length > 0
          ? { $onClick: onClick }
          : { $dropDownMenu: dropDownMenu(addKubeconfigsMenuKind) })}
      />
    );
  }),
});
