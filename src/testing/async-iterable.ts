import { flushPromises } from "./time.ts";

/**
 * Something to be read piece by piece, where the test says what comes and when:
 *
 *     const lines = getAsyncIterableMock<string>();
 *     followLogs.mockReturnValue(lines);
 *     await lines.push("some line");
 */
export const getAsyncIterableMock = <Item>() => {
  let controller: ReadableStreamDefaultController<Item> | undefined;
  const stream = new ReadableStream<Item>({
    start: (given) => {
      controller = given;
    },
  });

  return {
    [Symbol.asyncIterator]: () => stream.values(),
    push: (item: Item): Promise<void> => {
      controller?.enqueue(item);

      return flushPromises();
    },
    end: (): Promise<void> => {
      controller?.close();

      return flushPromises();
    },
    fail: (reason: unknown): Promise<void> => {
      controller?.error(reason);

      return flushPromises();
    },
  };
};
