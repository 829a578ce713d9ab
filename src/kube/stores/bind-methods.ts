/*
 * Puts the methods found on a store's prototype chain, below Object.prototype, onto the store
 * itself, bound to it.
 */
import { getOrInsert } from "#core/utilities/collections/maps.ts";

/** Lets methods be handed out by themselves, also those of derived classes. */
export const bindMethods = (store: object) => {
  const bound = new Map<string, PropertyDescriptor>();

  for (
    let prototype = Object.getPrototypeOf(store);
    prototype !== Object.prototype;
    prototype = Object.getPrototypeOf(prototype)
  ) {
    for (const [name, descriptor] of Object.entries(Object.getOwnPropertyDescriptors(prototype))) {
      if (name !== "constructor" && typeof descriptor.value === "function") {
        // Derived classes come first, so an override is in the map before the method it overrides.
        getOrInsert(bound, name, { value: descriptor.value.bind(store) });
      }
    }
  }

  // Without flags, newly defined properties are read-only and not enumerable.
  Object.defineProperties(store, Object.fromEntries(bound));
};
