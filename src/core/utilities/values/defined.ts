/**
 * Tells null and undefined from all other values, so that 0, false and "" count as defined, and
 * builds the throwing checks on that test.
 */
export const isDefined = <Value>(value: Value): value is NonNullable<Value> =>
  value !== undefined && value !== null;

/** True for every object, lists included. */
export const isObject = (value: unknown): value is object =>
  typeof value === "object" && value !== null;

export const expectDefined = <Value>(
  value: Value,
  message = "Expected value to be defined",
): NonNullable<Value> => {
  if (!isDefined(value)) {
    throw new Error(message);
  }

  return value;
};

/**
 * The type is written out because TypeScript accepts calls of an assertion function only where its
 * name has an explicit type.
 */
export const assertDefined: <Value>(
  value: Value,
  message?: string,
) => asserts value is NonNullable<Value> = (value, message) => {
  expectDefined(value, message);
};

export const noop = (): void => {};
