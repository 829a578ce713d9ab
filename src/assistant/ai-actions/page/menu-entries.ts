/*
 * Offers the actions in the menus of a single object: above its details, and in the menu of its
 * row. Actions are registered under the API base of their kind, and an entry looks them up when
 * the menu asks for its items. The result is a parent item with one child for each action, and a
 * click on a child runs its action on that object alone.
 */
import { OrvexIcon } from "#assistant/ask-ai-terminals/contracts.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getInjectionToken } from "#core/container/injection-token.ts";
import { orderByOrderNumber } from "#core/utilities/contributions/order.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import type { KindClass } from "#kube/kinds/declare-kind.ts";
import {
  type KubeObjectMenuPlace,
  kubeObjectMenuItemInjectionToken,
  kubeObjectMenuItemLifecycle,
} from "#resources/object-menu/contracts.ts";
import { type AiAction, summarize } from "../analysis.ts";
import { runAiActionInjectable } from "./run-action.ts";

/** A declared kind, whatever its objects are. */
export type KindOfObjects = {
  /**
   * Accepts a class whatever its constructor takes, even an abstract one, as it serves here for
   * instanceof and its static fields and is never constructed.
   */
  readonly kindClass: (abstract new (
    ...parameters: never
  ) => KubeObject) &
    Pick<KindClass<KubeObject>, "apiBase" | "kind">;
};

/** What can be asked about one object, by its kind. */
const objectAiActionInjectionToken = getInjectionToken<AiAction>({ id: "object-ai-action" });

export const getObjectAiActionInjectable = ({ kindClass }: KindOfObjects, action: AiAction) =>
  getInjectable({
    id: `${action.id}-for-object-menu(${kindClass.apiBase})`,
    injectionToken: objectAiActionInjectionToken.for(kindClass.apiBase),
    instantiate: () => action,
  });

/**
 * The name sets apart the ids of the two entries that a kind gets, which are otherwise built from
 * the same API base.
 */
const getEntryBunch = (
  { kindClass }: KindOfObjects,
  itemFor: KubeObjectMenuPlace["itemFor"],
  name: string,
) =>
  getInjectableBunch({
    entry: getInjectable({
      id: `ask-orvex-${name}(${kindClass.apiBase})`,
      injectionToken: kubeObjectMenuItemInjectionToken,
      lifecycle: kubeObjectMenuItemLifecycle,
      instantiate: (di, place) => (object) => {
        // The token is shared by all kinds and places, so each entry has to keep out of menus that
        // are not its own.
        if (place.itemFor !== itemFor || !(object instanceof kindClass)) {
          return [];
        }

        const actions = orderByOrderNumber(
          di.injectMany(objectAiActionInjectionToken.for(kindClass.apiBase)),
        );

        // Without this, a kind with no actions would show an "Ask AI" item with nothing under it.
        if (actions.length === 0) {
          return [];
        }

        // The action runs on a selection, as in a list, so the one object is wrapped in an array.
        const run = (action: AiAction) => () =>
          di.inject(runAiActionInjectable)(place.clusterId, action, [object]);
        const entry = {
          kind: "action",
          Icon: OrvexIcon,
          // It may join a toolbar that is there already. At its free end it moves no other away from under the mouse.
          orderNumber: itemFor === "toolbar" ? -1 : 950,
        } as const;

        // The parent has no click handler of its own. A child finds it by parentId, which must
        // equal the parent's id, and replaces the shared order number with that of its action, to
        // be ranked among its siblings.
        return [
          { ...entry, id: "ask-orvex", labelText: "Ask AI" },
          ...actions.map((action) => ({
            ...entry,
            id: `ask-orvex-${action.id}`,
            parentId: "ask-orvex",
            labelText: action.label,
            orderNumber: action.orderNumber,
            onClick: run(action),
          })),
        ];
      },
    }),
  });

/** Stands above the details of an object. */
export const getAskOrvexKubeObjectMenuToolbarItemBunch = (declared: KindOfObjects) =>
  getEntryBunch(declared, "toolbar", "toolbar-item");

/** Stands in the menu of an object's row. */
export const getAskOrvexKubeObjectMenuContextMenuItemBunch = (declared: KindOfObjects) =>
  getEntryBunch(declared, "list", "context-menu-item");

export const getSummarizeNonWorkloadActionForKubeObjectMenuBunch = (declared: KindOfObjects) =>
  getInjectableBunch({ summarize: getObjectAiActionInjectable(declared, summarize) });
