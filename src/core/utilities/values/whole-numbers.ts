import { mapValues } from "es-toolkit";
import { isObject } from "./defined.ts";

/** Reads a whole number as Kubernetes does, which knows those of 64 bits exactly. JavaScript would round some of them. */
export const toWholeNumber = (text: string): number | bigint => {
  const value = Number(text);

  if (Number.isSafeInteger(value)) {
    return value;
  }

  const exact = BigInt(text);

  return BigInt.asIntN(64, exact) === exact ? exact : value;
};

/** Lets users see which whole numbers JavaScript has rounded. */
export const markRoundedNumbers = (value: unknown): unknown => {
  if (Array.isArray(value)) {
    return value.map(markRoundedNumbers);
  }

  if (isObject(value)) {
    return mapValues(value as Readonly<Record<string, unknown>>, markRoundedNumbers);
  }

  const isRounded =
    Number.isInteger(value) && !Number.isSafeInteger(value) && Math.abs(value as number) <= 2 ** 63;

  return isRounded ? `≈ ${value}` : value;
};
