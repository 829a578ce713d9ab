import { type Injectable, isInjectable } from "./alias.ts";

// The types of what holds bunches can name no symbol of ours, but all can name this one.
const tag = "InjectableBunch";

/** Injectables that are registered together, in the order of their fields. */
export type InjectableBunch = { readonly [Symbol.toStringTag]: typeof tag };

export type Registrable = Injectable | InjectableBunch;

/** Marks an object or list, so that the injectables and bunches among its values are registered as one. */
export const getInjectableBunch = <Bunch extends object>(bunch: Bunch): Bunch & InjectableBunch =>
  Object.defineProperty(bunch, Symbol.toStringTag, { value: tag }) as Bunch & InjectableBunch;

export const isInjectableBunch = (value: unknown): value is InjectableBunch =>
  typeof value === "object" &&
  value !== null &&
  (value as Partial<InjectableBunch>)[Symbol.toStringTag] === tag;

export const getInjectablesOf = (items: readonly unknown[]): readonly Injectable[] =>
  items.flatMap((item) => {
    if (isInjectable(item)) {
      return [item];
    }

    return isInjectableBunch(item) ? getInjectablesOf(Object.values(item)) : [];
  });
