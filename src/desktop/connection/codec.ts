import { addExtension, Packr } from "msgpackr";

// Numbers of the wire format: both ends are always of the same build, so they may change freely.
const errorExtension = 1;

addExtension({
  Class: Error,
  type: errorExtension,
  write: (error: Error & { code?: unknown }) => [
    error.name,
    error.message,
    error.stack,
    error.code,
    error.cause,
    error instanceof AggregateError ? error.errors : undefined,
  ],
  read: ([name, message, stack, code, cause, errors]: readonly unknown[]) => {
    const options = cause === undefined ? undefined : { cause };
    const error = Array.isArray(errors)
      ? new AggregateError(errors, String(message), options)
      : new Error(String(message), options);
    const own = { name, stack, ...(code === undefined ? {} : { code }) };

    for (const [key, value] of Object.entries(own)) {
      Object.defineProperty(error, key, { value, configurable: true, writable: true });
    }

    return error;
  },
});

const packr = new Packr({ moreTypes: true, copyBuffers: true });

/**
 * Turns a value into bytes that `decode` turns back, in the other process, into an equal value:
 * also where JSON would lose it (undefined, dates, bytes, maps, sets, errors with their cause).
 */
export const encode = (value: unknown): Uint8Array<ArrayBuffer> =>
  packr.pack(value) as Uint8Array<ArrayBuffer>;

export const decode = (bytes: Uint8Array): unknown => packr.unpack(bytes);

/** Each of several values that stand one after the other. */
export const decodeAll = (bytes: Uint8Array): readonly unknown[] => packr.unpackMultiple(bytes);
