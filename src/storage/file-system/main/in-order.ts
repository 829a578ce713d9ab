/**
 * Gives a function that lets work on one path wait for what was asked for before. The work must not
 * reject:
 *
 *     const inOrder = createOrder();
 *     const write = (path: string, text: string) => inOrder(path, () => writeText(path, text));
 */
export const createOrder = () => {
  const last = new Map<string, Promise<unknown>>();

  return async <Outcome>(path: string, work: () => Promise<Outcome>): Promise<Outcome> => {
    const own = Promise.resolve(last.get(path)).then(work);
    last.set(path, own);

    try {
      return await own;
    } finally {
      if (last.get(path) === own) {
        last.delete(path);
      }
    }
  };
};
