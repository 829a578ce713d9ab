import { useRef } from "react";
import { type AnyOption, isOptionGroup, type OptionGroup } from "./options.ts";

type Items = readonly (AnyOption | OptionGroup)[];

/**
 * Puts first what is pinned or was selected when the menu opened. What the user ticks then stays where it is
 * until the menu opens anew.
 */
export const useArrangedOptions = () => {
  const onTop = useRef<ReadonlySet<unknown>>(new Set());

  const mark = (option: AnyOption): AnyOption => ({
    ...option,
    pinned: option.pinned || onTop.current.has(option.value),
  });

  const isOnTop = (item: AnyOption | OptionGroup) => !isOptionGroup(item) && item.pinned;

  const arrange = <Item extends AnyOption | OptionGroup>(items: readonly Item[]) => [
    ...items.filter(isOnTop),
    ...items.filter((item) => !isOnTop(item)),
  ];

  return {
    arrange: (items: Items): Items =>
      arrange(
        items.map((item) =>
          isOptionGroup(item) ? { ...item, options: arrange(item.options.map(mark)) } : mark(item),
        ),
      ),
    putOnTop: (values: Iterable<unknown>) => {
      onTop.current = new Set(values);
    },
  };
};
