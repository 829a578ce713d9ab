import { type Injectable, isInjectable } from "./alias.ts";

const isBunch = Symbol("is-injectable-bunch");

/** Injectables that are registered together, in the order of their fields. */
export type InjectableBunch = { readonly [isBunch]: true };

export type Registrable = Injectable | InjectableBunch;

/** Marks an object or list, so that the injectables and bunches among its values are registered as one. */
export const getInjectableBunch = <Bunch extends object>(bunch: Bunch): Bunch & InjectableBunch =>
  Object.defineProperty(bunch, isBunch, { value: true }) as Bunch & InjectableBunch;

export const isInjectableBunch = (value: unknown): value is InjectableBunch =>
  typeof value === "object" && value !== null && isBunch in value;

export const getInjectablesOf = (items: readonly unknown[]): readonly Injectable[] =>
  items.flatMap((item) => {
    if (isInjectable(item)) {
      return [item];
    }

    return isInjectableBunch(item) ? getInjectablesOf(Object.values(item)) : [];
  });
