import { isString } from "es-toolkit";
import { Fragment } from "react";
import { useDi, useInject } from "#core/container/components/use-inject.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { isFunction } from "#core/utilities/values/guards.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import {
  type ConfirmDialogProps,
  openConfirmDialogInjectable,
} from "#ui/components/modals/confirm-dialog-state.ts";
import type { TableKind } from "#ui/components/table/contracts.ts";
import { Div, P } from "#ui/elements/elements.ts";
import { getTokensOfList } from "./list-tokens.ts";

export type RemoveDialogProps = Partial<ConfirmDialogProps>;

const longestList = 5;

const nameOf = (item: unknown) => {
  if (item instanceof KubeObject) {
    return item.getScopedName();
  }

  if (isObject(item) && "getName" in item && isFunction(item.getName)) {
    return String(item.getName());
  }

  return String(isObject(item) && "name" in item ? item.name : item);
};

const Names = ({ items }: { readonly items: readonly unknown[] }) =>
  items.slice(0, longestList).map((item, index) => (
    <Fragment key={index}>
      {index > 0 && ", "}
      <b>{nameOf(item)}</b>
    </Fragment>
  ));

const kindOf = (items: readonly unknown[]) =>
  items[0] instanceof KubeObject ? items[0].kind : undefined;

const Message = ({
  items,
  clusterName,
}: {
  readonly items: readonly unknown[];
  readonly clusterName: string | undefined;
}) => {
  const kind = kindOf(items);
  const place = clusterName && (
    <>
      {" "}
      from <b>{clusterName}</b>
    </>
  );

  return items.length > 1 ? (
    <P>
      Remove <b>{items.length}</b> items {kind && `of the kind ${kind}: `}
      <Names items={items} />
      {items.length > longestList && (
        <>
          , and <b>{items.length - longestList}</b> more
        </>
      )}
      {place}?
    </P>
  ) : (
    <P>
      Remove {kind ? `the ${kind}` : "item"} <Names items={items} />
      {place}?
    </P>
  );
};

/** Asks before it removes items from a list. Of one that still loads, all may be selected that have come. */
export const useRemoveDialog = <Item, Param extends object>(
  tableId: TableKind<Item>,
  param: Param,
  isReady: boolean,
  customize?: (items: readonly Item[]) => RemoveDialogProps,
) => {
  const di = useDi();
  const openConfirmDialog = useInject(openConfirmDialogInjectable);

  return (items: readonly Item[]) => {
    const { clusterId } = param as { readonly clusterId?: unknown };
    const clusterName =
      items[0] instanceof KubeObject && isString(clusterId)
        ? di.inject(clusterDisplayNameInjectionToken, clusterId).get()
        : undefined;

    return openConfirmDialog({
      className: "warning",
      labelOk: "Remove",
      message: () => (
        <Div>
          <Message items={items} clusterName={clusterName} />
          {!isReady && <P>More items are on their way to the list. They stay.</P>}
        </Div>
      ),
      ok: async () => {
        const { removeItemsInjectionToken } = getTokensOfList<Item, Param>(tableId).consumables;
        const removeItems = await di.inject(removeItemsInjectionToken, param);

        return removeItems(items);
      },
      ...customize?.(items),
    });
  };
};
