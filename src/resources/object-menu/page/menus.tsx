/*
 * Draws the menu of an object in two forms: a button with a drop-down menu for lists, and a row of
 * icon buttons for the details. The list form hands over just the cluster and the object, and the
 * rows are made elsewhere for that kind of menu. The toolbar reads the computed items itself and
 * passes them through a hook that keeps buttons from moving under the pointer. Both are provided
 * through injection tokens, so lists and details need not import them.
 */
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
import { useSteadyItems } from "./use-steady-items.ts";

/**
 * The kind has to match the one that the rows are registered for in items.tsx, as the data given
 * here is what those rows are made from.
 */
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

/**
 * Shows the icon alone, so the label goes into the tooltip and the accessible name. The button
 * gets either a drop-down menu or a click handler: with children, the item's own onClick is not
 * used.
 */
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

type ToolbarProps = { readonly clusterId: string; readonly object: KubeObject };

const Toolbar = observer(({ clusterId, object }: ToolbarProps) => {
  const getItems = useInject(kubeObjectMenuItemsInjectable, { clusterId, itemFor: "toolbar" });
  // Each call of getItems makes a new computed. Without the memo every render would start one
  // afresh and throw away what the last had cached.
  const current = useMemo(() => getItems(object), [getItems, object]);
  // The handlers tell the hook whether the pointer is over the toolbar, so they must be spread on
  // the element around all the buttons. Without them new items would never wait.
  const { items, handlers } = useSteadyItems(current.get());

  return (
    <Div
      role="toolbar"
      $flex={{ verticalAlign: "center", gap: "xxs" }}
      $flexChild="fixed"
      {...handlers}
    >
      {items.map(({ item, children }) => (
        <ToolbarItem key={item.id} item={item}>
          {children}
        </ToolbarItem>
      ))}
    </Div>
  );
});

/**
 * The key remounts the toolbar for another object. Otherwise the hook would remember the previous
 * object's items and show those that the new one lacks as disabled buttons.
 */
const ToolbarMenu = (props: ToolbarProps) => <Toolbar key={props.object.selfLink} {...props} />;

export const toolbarMenuInjectable = getInjectable({
  id: "kube-object-toolbar-menu",
  injectionToken: kubeObjectToolbarMenuComponentInjectionToken,
  instantiate: () => ToolbarMenu,
});
