/** After this long, typing starts anew. */
const pause = 800;

/**
 * Finds entries by their first letters. The function it returns is told each key, and gives the
 * index of the entry that the keys of late lead to; the same letter again leads to the next one.
 */
export const createTypeAhead = () => {
  let typed = "";
  let lastTime = 0;

  return (event: KeyboardEvent, names: readonly string[], current: number): number | undefined => {
    if (event.key.length !== 1 || event.ctrlKey || event.altKey || event.metaKey) {
      typed = event.key === "Shift" ? typed : "";

      return undefined;
    }

    const isNew = event.timeStamp - lastTime > pause;
    const letter = event.key.toLowerCase();
    typed = isNew || typed === letter ? letter : typed + letter;
    lastTime = event.timeStamp;

    const start = typed.length === 1 ? current + 1 : Math.max(current, 0);
    const order = names.map((_, offset) => (start + offset) % names.length);

    return order.find((index) => names[index]?.toLowerCase().startsWith(typed));
  };
};
