import { noop } from "./defined.ts";

/**
 * The same function, which gives nothing for what it can't read. Strangers write objects in any shape, and one of
 * them must not cost all others. Only the first failure is told: the next reading would tell it again.
 */
export const tolerate = <Item, Value>(
  read: (item: Item) => Value,
  tellFailure: (error: unknown) => void = noop,
): ((item: Item) => Value | undefined) => {
  let tell = tellFailure;

  return (item) => {
    try {
      return read(item);
    } catch (error) {
      tell(error);
      tell = noop;

      return undefined;
    }
  };
};
