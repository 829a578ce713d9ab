import { cloneDeepWith } from "es-toolkit";
import { getRequestChannel } from "#core/messaging/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import { isFunction } from "#core/utilities/values/guards.ts";

export type Call = {
  readonly callId: string;
  readonly functionId: string;
  readonly args: readonly unknown[];
};

/** On one channel, so that main knows a call before it is told to abort it. */
export const callChannel = getRequestChannel<Call | { readonly abort: string }, Answer>(
  "call-shared-function",
);

export const streamName = "stream-shared-function";

/** A call as it crosses, with its own id in the place of an abort signal, and that signal. */
export const packCall = (
  call: Call,
): { readonly packed: Call; readonly signal: AbortSignal | undefined } => {
  let signal: AbortSignal | undefined;

  const args = cloneDeepWith(call.args, (part) => {
    if (part instanceof AbortSignal) {
      signal = part;

      return call.callId;
    }

    if (isFunction(part)) {
      throw new TypeError(`A function cannot cross to main, which is to do "${call.functionId}"`);
    }

    return part instanceof Uint8Array ? part : undefined;
  });

  return { packed: { ...call, args }, signal };
};

/** The arguments for the implementation, with another signal where one had been. */
export const unpackArguments = ({ callId, args }: Call, signal: AbortSignal): readonly unknown[] =>
  cloneDeepWith(args, (part) => {
    if (part === callId) {
      return signal;
    }

    return part instanceof Uint8Array ? part : undefined;
  });

/** Errors cross without the fields that tell why a file or program failed, so these go beside them. */
export type Answer = { readonly value: unknown; readonly errorFields?: object };

export const packAnswer = (value: unknown): Answer =>
  result.isResult(value) && !value.isOk && value.error instanceof Error
    ? { value, errorFields: { ...value.error } }
    : { value };

export const unpackAnswer = ({ value, errorFields }: Answer): unknown => {
  if (errorFields) {
    Object.assign((value as { readonly error: Error }).error, errorFields);
  }

  return value;
};
