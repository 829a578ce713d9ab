import { useState } from "react";

type WithId = { readonly id: string };

/**
 * Leaves items out that are new while the pointer is at the others, which they would move away from under it. Those that
 * were known before may be shown at any time, as by a click of the user. Gives the handlers for the element around them:
 *
 *     const [pages, handlers] = useUnmovedItems(allPages);
 */
export const useUnmovedItems = <Item extends WithId>(
  items: readonly Item[],
  known: readonly WithId[] = items,
) => {
  const [ids, setIds] = useState<ReadonlySet<string>>();

  return [
    ids ? items.filter(({ id }) => ids.has(id)) : items,
    {
      onPointerEnter: () => setIds(new Set(known.map(({ id }) => id))),
      onPointerLeave: () => setIds(undefined),
    },
  ] as const;
};
