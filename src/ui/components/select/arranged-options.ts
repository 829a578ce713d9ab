import { useRef } from "react";
import { type AnyOption, isOptionGroup, type OptionGroup } from "./options.ts";

type Items = readonly (AnyOption | OptionGroup)[];

/**
 * Puts first what is pinned or was selected when the menu opened. What the user ticks then stays where it is
 * until the menu opens anew.
 */
export const useArrangedOptions = () => {
  const onTop = useRef<ReadonlySet<unknown>>(new Set());
  const known = useRef(new Map<unknown, AnyOption>());

  /** The control forgets which option the user has reached once that is another object. */
  const keep = (option: AnyOption): AnyOption => {
    const kept = Object.assign(known.current.get(option.value) ?? {}, option, {
      pinned: option.pinned || onTop.current.has(option.value),
    });
    known.current.set(option.value, kept);

    return kept;
  };

  const isOnTop = (item: AnyOption | OptionGroup) => !isOptionGroup(item) && item.pinned;

  const arrange = <Item extends AnyOption | OptionGroup>(items: readonly Item[]) => [
    ...items.filter(isOnTop),
    ...items.filter((item) => !isOnTop(item)),
  ];

  return {
    arrange: (items: Items): Items =>
      arrange(
        items.map((item) =>
          isOptionGroup(item) ? { ...item, options: arrange(item.options.map(keep)) } : keep(item),
        ),
      ),
    putOnTop: (values: Iterable<unknown>) => {
      onTop.current = new Set(values);
      known.current.clear();
    },
  };
};
