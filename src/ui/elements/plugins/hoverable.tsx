/*
 * Reports to the state of each hover context which item the pointer, or something dragged, is on.
 * The mouse plugin does so through a wrapper with React handlers, the dragging one through a
 * reference with native listeners. Both enter and leave under a key that stands for the element.
 * Only the mouse plugin calls `onHover` and `onUnhover`, from reactions that live while the
 * pointer is on the element.
 */
import { reaction, runInAction } from "mobx";
import { useEffect, useLayoutEffect, useRef } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { addElementEventListener } from "#core/utilities/page/event-listeners.ts";
import { isDefined } from "#core/utilities/values/defined.ts";
import type { Disposer } from "#core/utilities/values/types.ts";
import {
  type HoverableItem,
  hoverItemStateForInjectable,
} from "#ui/elements/hover/hovered-items.ts";
import { getPlugin, getWrapper, type WrapperProps } from "../plugin.ts";

type Hoverables = HoverableItem | readonly (HoverableItem | undefined)[];

/**
 * `flat` makes a list of a single item as well, and gaps of `undefined` drop out.
 */
const toList = (hoverables: Hoverables): readonly HoverableItem[] =>
  [hoverables].flat().filter(isDefined);

const HoverableWrapperComponent = ({
  hoverables,
  contributeProps,
  children,
}: WrapperProps & { readonly hoverables: readonly HoverableItem[] }) => {
  const getState = useInject(hoverItemStateForInjectable);
  // The first object is kept over all renders, so entering, updating, leaving and removing name
  // the same owner.
  const key = useRef({}).current;
  const latest = useRef(hoverables);
  const watchers = useRef<readonly Disposer[]>([]);

  const stopWatching = () => {
    for (const stop of watchers.current) {
      stop();
    }

    watchers.current = [];
  };

  // Without a list of dependencies this follows every render, which lets handlers and reactions
  // see new items without being set up again.
  useLayoutEffect(() => {
    latest.current = hoverables;

    for (const { context, item, options } of hoverables) {
      getState(context).update(key, item, options.delay);
    }
  });

  // An element that is removed gets no `onMouseLeave`, so its entries are taken back here. The
  // items come from `latest`, as the closure keeps those of the first render.
  useEffect(
    () => () => {
      stopWatching();

      for (const { context } of latest.current) {
        getState(context).remove(key);
      }
    },
    [],
  );

  contributeProps({
    onMouseEnter: () => {
      runInAction(() => {
        for (const { context, item, options } of latest.current) {
          getState(context).enter(key, item, options.delay);
        }
      });

      // Only what the pointer is on watches: otherwise every move would wake every row of a list.
      stopWatching();
      watchers.current = latest.current.map(({ context }) => {
        const { item } = getState(context);
        const getDeclaration = () => latest.current.find((other) => other.context === context);

        // Without the first test, a context with no hovered item would match a declaration that is
        // gone, since both are `undefined`.
        return reaction(
          () => item.get() !== undefined && item.get() === getDeclaration()?.item,
          (isHovered) => getDeclaration()?.options[isHovered ? "onHover" : "onUnhover"](),
        );
      });
    },
    onMouseLeave: () => {
      runInAction(() => {
        for (const { context } of latest.current) {
          getState(context).leave(key);
        }
      });
      // Comes after the action, at whose end reactions run: stopped earlier, they would miss an
      // item that is cleared at once.
      stopWatching();
    },
  });

  return children;
};

export const hoverablePlugin = getPlugin({
  props: ["$hoverable"],
  getChanges: ({ $hoverable }: { readonly $hoverable: Hoverables }) => {
    const hoverables = toList($hoverable);

    // Without an item there is nothing to report, and the element gets no wrapper.
    return hoverables.length === 0
      ? {}
      : { wrapper: getWrapper(HoverableWrapperComponent, { hoverables }) };
  },
});

/**
 * `hoverables` is replaced in every render and `ref` is made once, so the listeners read the
 * present items through this object.
 */
type DragState = { hoverables: readonly HoverableItem[]; ref?: (element: HTMLElement) => Disposer };

/** The same for what is dragged over the element, without delays and handlers. */
export const hoverableByDraggingPlugin = getPlugin({
  props: ["$hoverableByDragging"],
  createState: (): DragState => ({ hoverables: [] }),
  getChanges: (
    { $hoverableByDragging }: { readonly $hoverableByDragging: Hoverables },
    state: DragState,
  ) => {
    const getState = useInject(hoverItemStateForInjectable);
    state.hoverables = toList($hoverableByDragging);

    // React detaches and attaches again a reference function that has changed. A new one for each
    // render would thus run `leave` in the middle of a drag.
    state.ref ??= (element) => {
      const enter = () =>
        runInAction(() => {
          for (const { context, item } of state.hoverables) {
            getState(context).enter(element, item, 0);
          }
        });

      const leave = () =>
        runInAction(() => {
          for (const { context } of state.hoverables) {
            getState(context).leave(element);
          }
        });

      // Both events also bubble up from children. With `relatedTarget` inside, the drag only moved
      // between parts of the element.
      const isInside = ({ relatedTarget }: DragEvent) => element.contains(relatedTarget as Node);

      const stops = [
        addElementEventListener(element, "dragenter", (event) => isInside(event) || enter()),
        addElementEventListener(element, "dragleave", (event) => isInside(event) || leave()),
        // What is dropped leaves nothing.
        addElementEventListener(element, "drop", leave),
      ];

      // `leave` is among them so that an element removed during a drag does not stay hovered.
      return () => {
        for (const stop of [...stops, leave]) {
          stop();
        }
      };
    };

    return { ref: state.ref as (element: HTMLElement | null) => void };
  },
});
