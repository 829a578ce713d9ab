// Kept on the promise under registry symbols, so that every copy of this code sees the same outcome.
const statusKey = Symbol.for("status-of-promise-for-use-hook");
const resultKey = Symbol.for("result-of-promise-for-use-hook");
const rejectionKey = Symbol.for("rejection-of-promise-for-use-hook");

type Tracked = Promise<unknown> & {
  [statusKey]?: "pending" | "fulfilled" | "rejected";
  [resultKey]?: unknown;
  [rejectionKey]?: unknown;
};

/** The value of a promise, for use while rendering: a pending one suspends, a rejected one throws. */
export const unwrapPromise = <Value>(value: Value): Awaited<Value> => {
  if (!(value instanceof Promise)) {
    return value as Awaited<Value>;
  }

  const promise: Tracked = value;

  if (promise[statusKey] === "fulfilled") {
    return promise[resultKey] as Awaited<Value>;
  }

  if (promise[statusKey] === "rejected") {
    throw promise[rejectionKey];
  }

  if (!promise[statusKey]) {
    promise[statusKey] = "pending";
    promise.then(
      (result) => {
        promise[statusKey] = "fulfilled";
        promise[resultKey] = result;
      },
      (reason) => {
        promise[statusKey] = "rejected";
        promise[rejectionKey] = reason;
      },
    );
  }

  throw promise;
};
