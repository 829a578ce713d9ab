import { observer } from "mobx-react";
import { useMemo } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { isEnabled } from "#core/utilities/contributions/contributions.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { kubeObjectToolbarMenuComponentInjectionToken } from "#resources/details/contracts.ts";
import { MoreButton } from "#ui/components/buttons/action-buttons.tsx";
import { dropDownMenu } from "#ui/components/drop-down-menu/contracts.ts";
import { Button, Div } from "#ui/elements/elements.ts";
import {
  kubeObjectListMenuComponentInjectionToken,
  kubeObjectMenuKind,
  type ObjectOfMenu,
} from "../contracts.ts";
import { type ItemWithChildren, kubeObjectMenuItemsInjectable, subMenuKind } from "./items.tsx";

const ListMenu = ({ clusterId, object }: ObjectOfMenu) => (
  <MoreButton
    $dropDownMenu={dropDownMenu(kubeObjectMenuKind, {
      position: "bottom span-left",
      data: { clusterId, object },
    })}
  />
);

export const listMenuInjectable = getInjectable({
  id: "kube-object-list-menu",
  injectionToken: kubeObjectListMenuComponentInjectionToken,
  instantiate: () => ListMenu,
});

const ToolbarItem = observer(({ item, children }: ItemWithChildren) => {
  const { Icon, labelText, onClick } = item;

  return (
    <Button
      $flex={{ verticalAlign: "center", horizontalAlign: "center" }}
      $flexChild="fixed"
      $size="xl"
      $interactive
      $enabled={isEnabled(item)}
      $tooltip={labelText}
      aria-label={labelText}
      {...(children.length > 0
        ? {
            $dropDownMenu: dropDownMenu(subMenuKind, {
              position: "bottom span-left",
              data: children,
            }),
          }
        : { $onClick: () => onClick?.() })}
    >
      <Icon $size="l" />
    </Button>
  );
});

const ToolbarMenu = observer(
  ({ clusterId, object }: { readonly clusterId: string; readonly object: KubeObject }) => {
    const getItems = useInject(kubeObjectMenuItemsInjectable, { clusterId, itemFor: "toolbar" });
    const items = useMemo(() => getItems(object), [getItems, object]);

    return (
      <Div role="toolbar" $flex={{ verticalAlign: "center", gap: "xxs" }} $flexChild="fixed">
        {items.get().map(({ item, children }) => (
          <ToolbarItem key={item.id} item={item}>
            {children}
          </ToolbarItem>
        ))}
      </Div>
    );
  },
);

export const toolbarMenuInjectable = getInjectable({
  id: "kube-object-toolbar-menu",
  injectionToken: kubeObjectToolbarMenuComponentInjectionToken,
  instantiate: () => ToolbarMenu,
});
