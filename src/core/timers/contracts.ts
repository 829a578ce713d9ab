import type { IComputedValue } from "mobx";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import type { Result } from "#core/utilities/results/result.ts";
import type { Disposer } from "#core/utilities/values/types.ts";

/** Starts a timer, and gives the function that cancels it. */
export type SetTimer = (callback: () => void, milliseconds: number) => Disposer;

/** A timeout that does not outlive the application. */
export const setControlledTimeoutInjectionToken =
  getServiceInjectionToken<SetTimer>("set-controlled-timeout");

/** An interval that does not outlive the application. */
export const setControlledIntervalInjectionToken =
  getServiceInjectionToken<SetTimer>("set-controlled-interval");

/** Resolves after the time, or once the signal aborts. */
export const delayInjectionToken =
  getServiceInjectionToken<(milliseconds: number, signal?: AbortSignal) => Promise<void>>("delay");

export type BackoffOptions = {
  /** Ends the pauses between attempts, not an attempt. */
  readonly signal: AbortSignal;
  /** The first pause, in milliseconds: 1000 unless given. */
  readonly initialTimeout?: number;
  /** By how much each pause is longer than the one before: 2 unless given. */
  readonly scaleFactor?: number;
  /** 5 unless given. */
  readonly maxAttempts?: number;
  /** Told of every failure that is followed by another attempt. */
  readonly onIntermediateError?: (error: unknown, attemptNumber: number) => void;
};

/**
 * Calls until it succeeds, with longer and longer pauses:
 *
 *     const version = await callWithBackoff(() => fetchVersion(cluster), { signal });
 */
export const backoffCallerInjectionToken =
  getServiceInjectionToken<
    <Value, Failure>(
      call: () => Promise<Result<Value, Failure>>,
      options: BackoffOptions,
    ) => Promise<Result<Value, Failure | Error>>
  >("backoff-caller");

/** The current time in milliseconds, which is refreshed every so many milliseconds while it is observed. */
export const computedIntervalInjectionToken = getInjectionToken2<
  (milliseconds: number) => IComputedValue<number>
>({ id: "computed-interval", cardinality: "one" })();

export const computedMinuteIntervalInjectionToken = getServiceInjectionToken<
  IComputedValue<number>
>("computed-minute-interval");

export const computedDayIntervalInjectionToken =
  getServiceInjectionToken<IComputedValue<number>>("computed-day-interval");
