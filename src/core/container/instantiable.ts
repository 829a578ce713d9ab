/*
 * Turns an object with `instantiate` and perhaps `consumptions` into an injectable of the second
 * form, under an id that the caller gives, and tells such objects from other values.
 */
import type { Factory, Injectable2 } from "./alias.ts";
import type { Di2 } from "./di.ts";
import { getInjectable2 } from "./injectable.ts";
import type { AnyToken } from "./injection-token.ts";

/** Written like an injectable of the second form, for whoever gives it an id and a token. */
export type Instantiable<
  InstantiableFactory extends Factory,
  Consumptions extends readonly AnyToken[] = readonly AnyToken[],
> = {
  readonly consumptions?: Consumptions;
  readonly instantiate: (di: Di2<Consumptions[number]>) => InstantiableFactory;
};

/**
 * Null is ruled out first, since its `typeof` is "object" and `in` would throw on it. Functions
 * don't pass.
 */
export const isInstantiable = (value: unknown): value is Instantiable<Factory> =>
  typeof value === "object" && value !== null && "instantiate" in value;

export const getInjectableForInstantiable = <InstantiableFactory extends Factory>(
  id: string,
  { consumptions = [], instantiate }: Instantiable<InstantiableFactory>,
): Injectable2<InstantiableFactory> =>
  getInjectable2<InstantiableFactory, InstantiableFactory, readonly AnyToken[]>({
    id,
    consumptions,
    instantiate,
  });
