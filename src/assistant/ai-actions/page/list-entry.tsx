/*
 * Puts an "Ask AI" button into the toolbar of a list and runs the chosen action on the selected
 * items. Actions are registered under the id of a table; one reactive value for each list and tab
 * joins them with the current selection. Both the button and its menu read that value, so they
 * agree on which actions there are and in what order. The first action belongs to the button
 * itself, and the menu opens only if there are others.
 */
import { computed } from "mobx";
import { observer } from "mobx-react";
import { AskAiToolLabel, EffectiveAiToolIcon } from "#assistant/ask-ai-terminals/contracts.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { useInjectAsReactive } from "#core/container/components/use-sync-inject.ts";
import {
  getInjectable,
  getKeyedSingletonCompositeKey,
  lifecycleEnum,
} from "#core/container/injectable.ts";
import { getInjectionToken } from "#core/container/injection-token.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { orderByOrderNumber } from "#core/utilities/contributions/order.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import {
  getTokensOfList,
  itemListHeaderToolbarItemInjectionToken,
  type ListPartProps,
} from "#resources/lists/page/list-tokens.ts";
import {
  dropDownMenu,
  getDropDownMenuItemsInjectableBunch,
  getDropDownMenuKind,
} from "#ui/components/drop-down-menu/contracts.ts";
import { DropDownMenuAction } from "#ui/components/drop-down-menu-items/drop-down-menu-items.tsx";
import type { AnyTableKind } from "#ui/components/table/contracts.ts";
import { ToolbarButton } from "#ui/components/toolbar/toolbar-buttons.tsx";
import { getTooltipProps } from "#ui/elements/plugins/tooltip.tsx";
import type { TShirtSize } from "#ui/elements/scale.ts";
import { type AiAction, summarize } from "../analysis.ts";
import { runAiActionInjectable } from "./run-action.ts";

/** What can be asked about the selected items of a list, by the kind of its table. */
const listAiActionInjectionToken = getInjectionToken<AiAction>({ id: "list-ai-action" });

/** More would make the answer long, and none of it good. */
const largestSelection = 10;

/**
 * The id holds action and table, so the same action can be registered for many lists, but only
 * once for each.
 */
export const getListAiActionInjectable = (tableId: AnyTableKind, action: AiAction) =>
  getInjectable({
    id: `${action.id}-for-list(${tableId})`,
    injectionToken: listAiActionInjectionToken.for(tableId),
    instantiate: () => action,
  });

type List = { readonly tableId: AnyTableKind; readonly param: ClusterTab };

/** The actions that the entry of a list offers now. */
export const aiActionsOfListInjectable = getInjectable({
  id: "ai-actions-of-list",
  lifecycle: lifecycleEnum.keyedSingleton({
    // Selections belong to a tab in a cluster. Were one of the three parts left out of the key,
    // different lists or tabs would share one instance and thus one selection.
    getInstanceKey: (_di, { tableId, param }: List) =>
      getKeyedSingletonCompositeKey(tableId, param.clusterId, param.tabId),
  }),
  // Waits for the selection once; after that, the computed value follows changes to it and to the
  // registered actions.
  instantiate: async (di, { tableId, param }: List) => {
    const actions = di.inject(computedInjectManyInjectionToken)(
      listAiActionInjectionToken.for(tableId),
    );
    const { consumables } = getTokensOfList<KubeObject, ClusterTab>(tableId);
    const selected = await di.inject(consumables.selectedItemsInjectionToken, param);

    return computed(() => ({
      isNothingSelected: selected.get().length === 0,
      isTooMuchSelected: selected.get().length > largestSelection,
      actions: orderByOrderNumber(actions.get()).map((action) => ({
        ...action,
        // Reads the selection when it is run and not when the action was put together, so a menu
        // item made earlier still acts on what is selected at the click.
        run: () => di.inject(runAiActionInjectable)(param.clusterId, action, selected.get()),
      })),
    }));
  },
});

const aiActionsMenuKind = getDropDownMenuKind<List>()("ai-actions-of-list-menu");

export const aiActionsOfListMenuItems = getDropDownMenuItemsInjectableBunch({
  id: "ai-actions-of-list-menu-items",
  kind: aiActionsMenuKind,
  instantiate: (di) => async (list) => {
    const current = await di.inject(aiActionsOfListInjectable)(list);

    // Includes the first action too, so the menu shows all of them and not just those that the
    // button does not run.
    return current.get().actions.map(({ id, label, orderNumber, run }) => ({
      id,
      orderNumber,
      Component: DropDownMenuAction,
      componentProps: { children: label, $onClick: run },
    }));
  },
});

/**
 * Gives the reason why the button is disabled, or undefined if it can be used. Both flags cannot
 * be true at once, since one means 0 items and the other more than 10.
 */
const getObstacle = (isNothingSelected: boolean, isTooMuchSelected: boolean) => {
  if (isNothingSelected) {
    return "Please select one or multiple items from the list";
  }

  // With the limit of 10, ten items pass and eleven give this message.
  return isTooMuchSelected
    ? "You've selected too many items — please select fewer for AI analysis"
    : undefined;
};

const ToolIcon = ({ $size }: { readonly $size: TShirtSize }) => (
  <EffectiveAiToolIcon $size={$size} />
);

const Entry = observer((props: ListPartProps) => {
  const list: List = props;
  // The outer value is missing until the selection has been loaded, and the inner one is the
  // computed value. Reading it within the observer is what draws the button anew when the
  // selection changes.
  const current = useInjectAsReactive(aiActionsOfListInjectable, list).get()?.get();
  const [primary, ...others] = current?.actions ?? [];

  // Shows no button while loading, or where no action is registered for the table.
  if (!current || !primary) {
    return null;
  }

  const obstacle = getObstacle(current.isNothingSelected, current.isTooMuchSelected);

  // The tooltip gives the obstacle, if there is one, in place of the tool's label. With an
  // obstacle, or with one action only, the spread adds nothing and the button has no menu.
  return (
    <ToolbarButton
      Icon={ToolIcon}
      aria-label="Ask AI"
      $disabled={obstacle !== undefined}
      $tooltip={
        obstacle ?? getTooltipProps({ Content: AskAiToolLabel, contentProps: {}, position: "top" })
      }
      $onClick={primary.run}
      {...(others.length > 0 &&
        !obstacle && {
          $dropDownMenu: dropDownMenu(aiActionsMenuKind, { openOn: "hover", data: list }),
        })}
    />
  );
});

/** Lets users ask their AI tool about what they have selected in a list. */
export const getAskOrvexItemListToolbarItemBunch = (tableId: AnyTableKind) =>
  getInjectableBunch({
    toolbarItem: getInjectable({
      id: `ask-orvex-toolbar-item-for(${tableId})`,
      injectionToken: itemListHeaderToolbarItemInjectionToken.for(tableId),
      // All lists share the one component, which learns from its props which table it stands in.
      instantiate: () => ({ orderNumber: 45, Component: Entry }),
    }),
  });

export const getSummarizeNonWorkloadActionForItemListBunch = (tableId: AnyTableKind) =>
  getInjectableBunch({ summarize: getListAiActionInjectable(tableId, summarize) });
