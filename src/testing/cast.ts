/** Gives a value as one of another type, for a substitute that has only what the test needs of it. */
export const cast = <Value>(value: unknown): Value => value as Value;
