import { observable } from "mobx";
import { make, provide } from "#core/container/injectable.ts";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { Reactive } from "#core/utilities/reactive/reactive.ts";
import { getStatePerContext } from "../per-context.ts";

/** A context for dragging: what is dragged within it can be dropped there, and nowhere else. */
type DraggableContext<Item = unknown> = {
  /** The value of `$draggable`. */
  readonly draggable: (item: Item) => DraggableItem;
  /** The value of `$droppable`. */
  readonly droppable: (onDrop: (item: Item) => void) => Droppable;
};

export type DraggableItem = { readonly context: object; readonly item: unknown };

export type Droppable = {
  readonly context: object;
  readonly onDrop: (item: never) => void;
};

/** Each call gives another context. */
export const getDraggableContext = <Item = unknown>(): DraggableContext<Item> => {
  const context: DraggableContext<Item> = {
    draggable: (item) => ({ context, item }),
    droppable: (onDrop) => ({ context, onDrop }),
  };

  return context;
};

export const draggedItemStateInjectable = make("dragged-item-state", () =>
  getStatePerContext((_: object) => observable.box<unknown>(undefined, { deep: false })),
);

/** `di.inject(itemBeingDraggedInjectionToken)(context).get()` */
export const itemBeingDraggedInjectionToken =
  getServiceInjectionToken<<Item>(context: DraggableContext<Item>) => Reactive<Item | undefined>>(
    "item-being-dragged",
  );

export const itemBeingDraggedInjectable = provide(itemBeingDraggedInjectionToken, (di) => {
  const getState = di.inject(draggedItemStateInjectable);

  return <Item>(context: DraggableContext<Item>) => getState(context) as Reactive<Item | undefined>;
});

/** The drag ends only after the drop, and what is dropped may be rendered elsewhere by then. */
export const makeSureDragAndDropEventsHaveTimeToHappenInjectable = make(
  "make-sure-drag-and-drop-events-have-time-to-happen",
  () => (callback: () => void) => {
    setTimeout(callback, 50);
  },
);
