import type { PushingSource, Sink } from "./types.ts";

/** A source that loads its value when it starts and at each refresh, but never twice at a time. */
export const getLoadSource = <Value>(load: () => Promise<Value>): PushingSource<Value> => {
  let current: { readonly sink: Sink<Value>; isLoading: boolean } | undefined;

  const refresh = () => {
    const run = current;

    if (!run || run.isLoading) {
      return;
    }

    run.isLoading = true;
    load()
      .finally(() => {
        run.isLoading = false;
      })
      .then(run.sink.push, run.sink.fail);
  };

  return {
    start: (sink) => {
      current = { sink, isLoading: false };
      refresh();

      return () => {
        current = undefined;
      };
    },
    refresh,
  };
};
