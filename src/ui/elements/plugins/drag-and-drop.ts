/*
 * Lets elements be dragged and others take what is dropped on them. The two plugins meet in an
 * observable that each looks up by its context: the draggable element puts its item there when a
 * drag starts and clears it at the end, and the droppable one accepts a drag only while an item is
 * there. The item itself thus never travels through the data of the browser's event.
 */
import { type IObservableValue, observable, runInAction } from "mobx";
import type { DragEvent, HTMLAttributes } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { addWindowEventListener } from "#core/utilities/page/event-listeners.ts";
import {
  type DraggableItem,
  type Droppable,
  draggedItemStateInjectable,
  makeSureDragAndDropEventsHaveTimeToHappenInjectable,
} from "#ui/elements/drag/dragged-items.ts";
import { chainHandlers } from "../chain-handlers.ts";
import { getPlugin } from "../plugin.ts";
import { getPluginStyles } from "../plugin-styles.ts";

type Handlers = HTMLAttributes<HTMLElement>;

const { classes, stylesheet } = getPluginStyles("draggable", {
  draggable: "& :is(a, img) { -webkit-user-drag: none }",
});

export const draggablePlugin = getPlugin({
  props: ["$draggable"],
  stylesheet,
  // True while this element is dragged, which hides it in its place.
  createState: () => observable.box(false),
  getChanges: (
    {
      $draggable: { context, item },
      $visuallyHidden,
      ...props
    }: Handlers & { readonly $draggable: DraggableItem; readonly $visuallyHidden?: boolean },
    isDragged: IObservableValue<boolean>,
  ) => {
    const draggedItem = useInject(draggedItemStateInjectable)(context);

    const handlers: Handlers = {
      onDragStart: ({ dataTransfer, target, currentTarget }: DragEvent) => {
        // Something inside may be draggable by itself.
        if (target !== currentTarget) {
          return;
        }

        dataTransfer.effectAllowed = "move";
        // A drag without data misbehaves.
        dataTransfer.setData("text/plain", "dragged");
        // Not left to the timer below, so that a droppable element entered right away already
        // finds the item.
        runInAction(() => draggedItem.set(item));

        // At once, the picture that follows the pointer would be hidden, too.
        const timer = setTimeout(() => runInAction(() => isDragged.set(true)));

        const end = () => {
          // A drag may end before the timer has run. It would then still set isDragged, and the
          // element would stay hidden.
          clearTimeout(timer);
          stopListening();
          runInAction(() => {
            draggedItem.set(undefined);
            isDragged.set(false);
          });
        };

        // An element that is removed meanwhile is not told of the end. The pointer moves again after it.
        const stops = [
          addWindowEventListener("dragend", end),
          addWindowEventListener("mousemove", () => currentTarget.isConnected || end()),
        ];
        // Declared after end, which uses it, but end runs only on a later event, when this is set.
        // Both listeners go together, whichever of them fired.
        const stopListening = () => {
          for (const stop of stops) {
            stop();
          }
        };
      },
    };

    return {
      classes: classes.draggable,
      props: {
        ...chainHandlers(props, handlers),
        draggable: true,
        $visuallyHidden: $visuallyHidden || isDragged.get(),
      },
    };
  },
});

export const droppablePlugin = getPlugin({
  props: ["$droppable"],
  // For what it reads of the container.
  createState: () => undefined,
  getChanges: ({
    $droppable: { context, onDrop },
    ...props
  }: Handlers & { readonly $droppable: Droppable }) => {
    const draggedItem = useInject(draggedItemStateInjectable)(context);
    const runLater = useInject(makeSureDragAndDropEventsHaveTimeToHappenInjectable);

    const accept = (event: DragEvent) => {
      // Browsers refuse a drop unless this event is prevented. Without an item, as when a file is
      // dragged in from outside, the refusal stands.
      if (draggedItem.get() !== undefined) {
        event.preventDefault();
      }
    };

    const handlers: Handlers = {
      onDragOver: accept,
      // Who lets go at once has dragged over nothing yet, and would see it go back.
      onDragEnter: (event) => {
        accept(event);
        // The element's own onDragOver is thus also called with dragenter events.
        props.onDragOver?.(event);
      },
      onDrop: (event) => {
        // Read now and not in the callback: the dragend that follows a drop clears the state,
        // possibly before onDrop runs.
        const item = draggedItem.get();

        if (item !== undefined) {
          event.preventDefault();
          runLater(() => onDrop(item as never));
        }
      },
    };

    return { props: chainHandlers(props, handlers) };
  },
});
