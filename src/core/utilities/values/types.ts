/** Releases what a start, a subscription, a timer or a write set up. */
export type Disposer = () => unknown;

// biome-ignore lint/suspicious/noExplicitAny: only as a bound of type parameters, where unknown refuses every function
export type AnyFunction = (...args: any[]) => any;

export type MaybePromise<Value> = Value | Promise<Value>;

export type AsyncVoidFunction = () => Promise<void>;
export type MaybeAsyncVoidFunction = () => MaybePromise<void>;

export type SingleOrMany<Value> = Value | readonly Value[];
