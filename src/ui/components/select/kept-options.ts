import { useCallback, useRef } from "react";
import { type AnyOption, isOptionGroup, type OptionGroup } from "./options.ts";

type Items = readonly (AnyOption | OptionGroup)[];

/**
 * Gives options of the same value as the same objects, with what they hold now. The control would leave the one that
 * the user has reached for the first once that is another object, and Enter would take it.
 */
export const useKeptOptions = (): ((items: Items) => Items) => {
  const known = useRef<ReadonlyMap<unknown, AnyOption>>(new Map());

  return useCallback((items) => {
    const kept = new Map<unknown, AnyOption>();

    const keep = (option: AnyOption): AnyOption => {
      const earlier = known.current.get(option.value);

      if (kept.has(option.value) || !earlier) {
        const own = { ...option };
        kept.has(option.value) || kept.set(option.value, own);

        return own;
      }

      for (const name of Object.keys(earlier)) {
        name in option || Reflect.deleteProperty(earlier, name);
      }

      kept.set(option.value, Object.assign(earlier, option));

      return earlier;
    };

    const all = items.map((item) =>
      isOptionGroup(item) ? { ...item, options: item.options.map(keep) } : keep(item),
    );
    known.current = kept;

    return all;
  }, []);
};
