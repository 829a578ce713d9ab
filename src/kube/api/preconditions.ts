import type { PatchStrategy } from "./paths.ts";
import type { PropagationPolicy } from "./requests.ts";

// While a question stands, an object may go, and another get its name. The server then refuses what is below.

type Expected = {
  readonly uid?: string | undefined;
  readonly resourceVersion?: string | undefined;
};

const getGiven = (expected: Expected) =>
  Object.entries(expected).filter(([, value]) => value !== undefined);

/** A patch for no other object than the one that is meant, nor for another version of it if one is given. */
export const withPreconditions = (
  strategy: PatchStrategy,
  patch: object,
  expected: Expected,
): object => {
  const given = getGiven(expected);

  if (given.length === 0) {
    return patch;
  }

  return strategy === "json"
    ? [
        ...given.map(([field, value]) => ({ op: "replace", path: `/metadata/${field}`, value })),
        ...(patch as readonly object[]),
      ]
    : {
        ...patch,
        metadata: {
          ...(patch as { readonly metadata?: object }).metadata,
          ...Object.fromEntries(given),
        },
      };
};

/** What a server reads of a deletion or eviction, in the place of its query. */
export const getDeleteOptions = (
  uid: string | undefined,
  propagationPolicy?: PropagationPolicy,
) => ({
  kind: "DeleteOptions",
  apiVersion: "v1",
  ...(propagationPolicy && { propagationPolicy }),
  ...(uid && { preconditions: { uid } }),
});
