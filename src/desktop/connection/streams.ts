// The two ends of a stream. Its writer runs a few values ahead, so that its speed does not hang on the
// round trip, and no further, so that a slow reader does not fill the memory.

const valuesAhead = 16;

export type EndOfStream = "done" | { readonly error: unknown };

export type Reading = {
  readonly iterator: AsyncIterator<unknown>;
  readonly take: (value: unknown) => void;
  /** What has arrived is still read first. */
  readonly end: (outcome: EndOfStream) => void;
};

export const createReading = (tell: {
  /** So many further values may come. */
  readonly onMore: (count: number) => void;
  /** The reader has had enough. */
  readonly onStop: () => void;
}): Reading => {
  const arrived: unknown[] = [];
  let state: "open" | EndOfStream = "open";
  let taken = 0;
  let wake = () => {};

  const end = (outcome: EndOfStream) => {
    state = outcome;
    wake();
  };

  const next = async (): Promise<IteratorResult<unknown>> => {
    while (arrived.length === 0) {
      if (state === "done") {
        return { done: true, value: undefined };
      }

      if (state !== "open") {
        throw state.error;
      }

      await new Promise<void>((resolve) => {
        wake = resolve;
      });
    }

    taken += 1;

    if (taken % (valuesAhead / 2) === 0) {
      tell.onMore(valuesAhead / 2);
    }

    return { done: false, value: arrived.shift() };
  };

  return {
    iterator: {
      next,
      return: async () => {
        tell.onStop();
        arrived.length = 0;
        end("done");

        return { done: true, value: undefined };
      },
    },
    take: (value) => {
      arrived.push(value);
      wake();
    },
    end,
  };
};

export type Writing = {
  /** Aborts when the reader has had enough, or is gone. */
  readonly signal: AbortSignal;
  /** To be waited for after each value. */
  readonly untilNextIsWanted: () => Promise<void>;
  readonly allow: (count: number) => void;
  readonly stop: () => void;
};

export const createWriting = (): Writing => {
  const stopping = new AbortController();
  let allowed = valuesAhead;
  let wake = () => {};

  return {
    signal: stopping.signal,
    untilNextIsWanted: async () => {
      allowed -= 1;

      if (allowed === 0) {
        await new Promise<void>((resolve) => {
          wake = resolve;
        });
      }
    },
    allow: (count) => {
      allowed += count;
      wake();
    },
    stop: () => {
      stopping.abort();
      wake();
    },
  };
};
