/*
 * Keeps a map from an injectable to the function that stands in for its `instantiate`. Overriding
 * by alias goes through the registry and writes one entry for each registration found there, so a
 * token is resolved when the override is set and not when it is read.
 */
import type { Alias, Injectable } from "./alias.ts";
import type { Override } from "./injection.ts";
import type { Registration, Registry } from "./registry.ts";

/** The functions in the place of injectables' own `instantiate`, whether or not they are registered. */
export const createOverrides = (registry: Registry) => {
  const overrides = new Map<Injectable, Override>();

  const assertIsNotInjected = (registration: Registration | undefined) => {
    if (registration?.isInjected) {
      throw new Error(`Tried to override "${registration.id}", but it has already been injected.`);
    }
  };

  return {
    get: (injectable: Injectable) => overrides.get(injectable),

    set: (alias: Alias, override: Override) => {
      const registrations = Array.from(registry.getRelated(alias));

      if (registrations.length === 0) {
        throw new Error(`Tried to override "${alias.id}", but nothing is registered for it.`);
      }

      // Every registration is checked before the first write, so one that has been injected leaves
      // the map as it was.
      registrations.forEach(assertIsNotInjected);

      for (const { injectable } of registrations) {
        overrides.set(injectable, override);
      }
    },

    setEarly: (injectable: Injectable, override: Override) => {
      // An unregistered injectable gives nothing here and passes, which is what lets an override
      // come before its registration.
      assertIsNotInjected(registry.get(injectable));
      overrides.set(injectable, override);
    },

    remove: (alias: Alias) => {
      for (const { injectable } of registry.getRelated(alias)) {
        overrides.delete(injectable);
      }
    },

    clear: () => overrides.clear(),
  };
};
