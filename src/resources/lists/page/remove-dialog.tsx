/*
 * Asks for confirmation before items leave a list, and looks up the function that removes them
 * only once the user has agreed. The hook knows nothing of the items' type, so the small helpers
 * find names and namespaces by trying what an item offers. Message, place and removal all work on
 * the same array that was handed to the returned function.
 */
import { isString } from "es-toolkit";
import { Fragment } from "react";
import { useDi, useInject } from "#core/container/components/use-inject.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { isFunction } from "#core/utilities/values/guards.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import {
  type ConfirmDialogProps,
  openConfirmDialogInjectable,
} from "#ui/components/modals/confirm-dialog-state.ts";
import type { TableKind } from "#ui/components/table/contracts.ts";
import { Div, P } from "#ui/elements/elements.ts";
import { getTokensOfList } from "./list-tokens.ts";

export type RemoveDialogProps = Partial<ConfirmDialogProps>;

/**
 * Of seven items the message names five and adds "and 2 more", so the dialog keeps its size for
 * large selections.
 */
const longestList = 5;

/** What an item answers to a call that all objects of clusters know, and other items may. */
const ask = (item: unknown, method: "getName" | "getNs"): unknown => {
  const answer = isObject(item) && (item as Readonly<Record<string, unknown>>)[method];

  // Called on the item again, because a method taken off its object loses its `this`. What has no
  // such method gives `undefined`.
  return isFunction(answer) ? answer.call(item) : undefined;
};

/**
 * Tries `getName()`, then a `name` property, then the item itself as text. Only null or undefined
 * leads on from the first, so an empty name is kept.
 */
const nameOf = (item: unknown) =>
  String(ask(item, "getName") ?? (isObject(item) && "name" in item ? item.name : item));

const namespaceOf = (item: unknown) => {
  const namespace = ask(item, "getNs");

  return isString(namespace) ? namespace : undefined;
};

const Message = ({ items }: { readonly items: readonly unknown[] }) => {
  // Keyed by index, since items of different namespaces may share a name.
  const names = items.slice(0, longestList).map((item, index) => (
    <Fragment key={index}>
      {index > 0 && ", "}
      <b>{nameOf(item)}</b>
    </Fragment>
  ));

  return items.length > 1 ? (
    <P>
      Remove <b>{items.length}</b> items {names}
      {items.length > longestList && (
        <>
          , and <b>{items.length - longestList}</b> more
        </>
      )}
      ?
    </P>
  ) : (
    <P>Remove item {names}?</P>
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
    // The parameter of a list need not belong to a cluster. Without a string here, the place names
    // no cluster.
    const { clusterId } = param as { readonly clusterId?: unknown };

    // What `customize` returns is spread last, so it can replace each of these props, even `ok`.
    return openConfirmDialog({
      className: "warning",
      labelOk: "Remove",
      message: () => (
        <Div>
          <Message items={items} />
          {!isReady && <P>More items are on their way to the list. They stay.</P>}
        </Div>
      ),
      place: {
        namespaces: items.map(namespaceOf),
        ...(isString(clusterId) && {
          clusterId,
          cluster: di.inject(clusterDisplayNameInjectionToken, clusterId).get(),
        }),
      },
      ok: async () => {
        const { removeItemsInjectionToken } = getTokensOfList<Item, Param>(tableId).consumables;
        const removeItems = await di.inject(removeItemsInjectionToken, param);

        // Returned so that the promise of `ok` settles with the removal and passes on its failure.
        return removeItems(items);
      },
      ...customize?.(items),
    });
  };
};
