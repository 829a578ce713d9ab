/** Takes an item out of a set, or puts it in where it is not there. */
export const toggleIn = <Item>(set: Set<Item>, item: Item): void => {
  if (!set.delete(item)) {
    set.add(item);
  }
};
