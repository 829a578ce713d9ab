import { action, computed, createAtom, type IComputedValue, observable } from "mobx";
import { make, provide } from "#core/container/injectable.ts";
import { getServiceInjectionToken } from "#core/container/injection-token.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { getStatePerContext } from "../per-context.ts";

type HoverOptions = {
  /** For how long the pointer has to rest on the element, in milliseconds. */
  readonly delay?: number | undefined;
  /** May be called more than once while the item stays hovered. */
  readonly onHover?: (() => void) | undefined;
  readonly onUnhover?: (() => void) | undefined;
};

/** A group of elements that agree on which item is hovered: the innermost under the pointer. */
type HoverableContext<Item = unknown> = {
  /** The value of `$hoverable` for an element that stands for an item. */
  readonly hoverable: (item: Item, options?: HoverOptions) => HoverableItem;
};

export type HoverableItem = {
  readonly context: object;
  readonly item: unknown;
  readonly options: {
    readonly delay: number;
    readonly onHover: () => void;
    readonly onUnhover: () => void;
  };
};

/** Each call gives another context. */
export const getHoverableContext = <Item = unknown>(): HoverableContext<Item> => {
  const context: HoverableContext<Item> = {
    hoverable: (item, { delay = 0, onHover = noop, onUnhover = noop } = {}) => ({
      context,
      item,
      options: { delay, onHover, onUnhover },
    }),
  };

  return context;
};

type Entry = { readonly item: unknown; readonly delay: number; readonly hoveredAt: number };

/** The element that the pointer is on within a context. Each element has a key of its own. */
type HoverState = {
  readonly item: IComputedValue<unknown>;
  readonly enter: (element: object, item: unknown, delay: number) => void;
  /** The elements around count their delays anew. */
  readonly leave: (element: object) => void;
  readonly remove: (element: object) => void;
  /** For an element that stands for something else while the pointer is on it. */
  readonly update: (element: object, item: unknown, delay: number) => void;
};

const createHoverState = (): HoverState => {
  // The last is the innermost, as the pointer enters it last.
  const entries = observable.map<object, Entry>([], { deep: false });

  return {
    item: computed(() => {
      const entry = [...entries.values()].at(-1);

      return entry && hasCome(entry.hoveredAt + entry.delay) ? entry.item : undefined;
    }),
    enter: action((element, item, delay) => {
      entries.set(element, { item, delay, hoveredAt: Date.now() });
    }),
    leave: action((element) => {
      entries.delete(element);

      for (const [other, entry] of entries) {
        entries.set(other, { ...entry, hoveredAt: Date.now() });
      }
    }),
    remove: action((element) => {
      entries.delete(element);
    }),
    update: action((element, item, delay) => {
      const entry = entries.get(element);

      if (entry && (entry.item !== item || entry.delay !== delay)) {
        entries.set(element, { ...entry, item, delay });
      }
    }),
  };
};

/** Whoever reads it reactively hears of the time when it comes. */
const hasCome = (time: number) => {
  const rest = time - Date.now();

  if (rest <= 0) {
    return true;
  }

  let timer: ReturnType<typeof setTimeout>;
  const atom = createAtom(
    "time",
    () => {
      timer = setTimeout(() => atom.reportChanged(), rest);
    },
    () => clearTimeout(timer),
  );
  atom.reportObserved();

  return false;
};

export const hoverItemStateForInjectable = make("hover-item-state-for", () =>
  getStatePerContext((_: object) => createHoverState()),
);

/** `di.inject(itemBeingHoveredInjectionToken)(context).get()` */
export const itemBeingHoveredInjectionToken =
  getServiceInjectionToken<
    <Item>(context: HoverableContext<Item>) => IComputedValue<Item | undefined>
  >("item-being-hovered");

export const itemBeingHoveredInjectable = provide(itemBeingHoveredInjectionToken, (di) => {
  const getState = di.inject(hoverItemStateForInjectable);

  return <Item>(context: HoverableContext<Item>) =>
    getState(context).item as IComputedValue<Item | undefined>;
});
