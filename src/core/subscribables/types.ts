import type { IComputedValue } from "mobx";
import type { Disposer } from "#core/utilities/values/types.ts";

/** Where a source brings what it has. */
export type Sink<Value> = {
  readonly push: (value: Value) => void;
  readonly fail: (error: unknown) => void;
};

/** Brings values while it runs, as a watch does. */
export type PushingSource<Value> = {
  /** Gives the function that stops it. */
  readonly start: (sink: Sink<Value>) => Disposer;
  readonly refresh?: () => void;
};

/** Makes its value of other observable values. */
export type DerivedSource<Value> = {
  readonly derive: () => {
    readonly value: IComputedValue<Value>;
    /** Fulfils when the value can be read. */
    readonly ready: Promise<unknown>;
    readonly stop: Disposer;
  };
};

export type Source<Value> = PushingSource<Value> | DerivedSource<Value>;

export type Subscription<Value> = {
  /** Fulfils with the first value. */
  readonly value: Promise<IComputedValue<Value>>;
  /** Keeps the subscription. Without it, it ends by itself after the grace period. */
  readonly claim: () => void;
  readonly refresh: () => void;
  readonly dispose: () => void;
};

/** Data that is live while somebody subscribes to it. All subscribers share it. */
export type Subscribable<Value> = {
  readonly subscribe: () => Subscription<Value>;
  readonly isLive: () => boolean;
};
