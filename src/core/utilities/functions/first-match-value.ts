/** Asks one function after the other, until one gives something: `firstMatchValue(findByName, findById)`. */
export const firstMatchValue =
  <Value, Match>(...functions: readonly ((value: Value) => Match | undefined)[]) =>
  (value: Value): Match | undefined => {
    for (const match of functions) {
      const found = match(value);

      if (found !== undefined) {
        return found;
      }
    }

    return undefined;
  };
