import { isObject } from "./defined.ts";

/** Whether a value has a whole number that Kubernetes knows exactly, and JavaScript doesn't. */
export const hasRoundedNumber = (value: unknown): boolean =>
  typeof value === "number"
    ? Number.isInteger(value) && !Number.isSafeInteger(value) && Math.abs(value) <= 2 ** 63
    : isObject(value) && Object.values(value).some(hasRoundedNumber);

/** Why such a value is not sent to a cluster. */
export const numberIsRounded = `Ostrel rounds whole numbers beyond ${Number.MAX_SAFE_INTEGER}, and would store another one. Use kubectl for this.`;
