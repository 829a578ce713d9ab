import { isPlainObject } from "es-toolkit";
import { curry } from "es-toolkit/compat";
import { pipeline } from "#core/utilities/functions/pipeline.ts";
import { awaitAll, isPromise } from "#core/utilities/promises/promises.ts";

type MapValue = (value: unknown, path: readonly string[], thing: unknown) => unknown;

/** False for plain objects, lists and promises only: what else has members is taken as a whole. */
export const isPrimitive = (value: unknown): boolean =>
  !isPlainObject(value) && !Array.isArray(value) && !isPromise(value);

/**
 * Maps a thing, then all that lies in what it has become, down to the last value. What is mapped to
 * `undefined` is left out. An object or list with promises right in it is a promise itself.
 */
export const mapValuesDeep = curry((how: MapValue, thing: unknown): unknown => {
  const mapWithin = (
    mapped: unknown,
    path: readonly string[],
    ancestors: readonly unknown[],
  ): unknown => {
    if (ancestors.includes(mapped)) {
      throw new Error(`Cycle encountered when mapping path: "${path.join(".")}"`);
    }

    if (isPrimitive(mapped)) {
      return mapped;
    }

    const entries = Object.entries(mapped as object).map(([key, value]) =>
      pipeline(
        how(value, [...path, key], thing),
        (next) => [key, mapWithin(next, [...path, key], [...ancestors, mapped])] as const,
      ),
    );

    return pipeline(entries.some(isPromise) ? awaitAll(entries) : entries, (settled) => {
      const kept = settled.filter(([, value]) => value !== undefined);

      return Array.isArray(mapped) ? kept.map(([, value]) => value) : Object.fromEntries(kept);
    });
  };

  return pipeline(how(thing, [], thing), (mapped) => mapWithin(mapped, [], []));
});
