/*
 * Wires the registry, overrides, injection, extensions and registering together into one container
 * object. The parts need each other in a circle, so several are handed closures that look up
 * `extensions` or `operations` at call time, which works because nothing calls them before the
 * function has run through. Requests pass through `operations`, which takes a scope as a
 * registration, with undefined meaning the container itself. An injection first picks a
 * registration and then gets its instance, while the public scope methods first turn an injectable
 * into its registration.
 */
import type { Alias, Injectable } from "./alias.ts";
import type { Container, RootScope, WithMeta } from "./di.ts";
import { createExtensions } from "./extensions.ts";
import { type AnyFunction, createInjection } from "./injection.ts";
import { createOverrides } from "./overrides.ts";
import { createRegistering } from "./registering.ts";
import { createRegistry, getScopes, type Registration } from "./registry.ts";
import { createDi, createDi2, createInjecting2, type Operations } from "./scoped-di.ts";
import { assertConsumptionsAreMet } from "./validation.ts";

/** A new, empty container. `id` names it in messages. */
export const createContainer = (id: string): Container => {
  // Permissions belong to the injectable, not to its registration, so they outlast
  // `purgeAllButOverrides`, which clears only the registry.
  const permittedSideEffects = new Set<Injectable>();
  let areAllSideEffectsPermitted = false;

  // `extensions` is declared further down, so this callback must not run while the registry is
  // being created.
  const registry = createRegistry((registration, instance) =>
    extensions.tellPurged(registration, [instance]),
  );
  const overrides = createOverrides(registry);
  const { getOne, getInstance } = createInjection({
    registry,
    getOverride: overrides.get,
    mayCauseSideEffects: (injectable) =>
      areAllSideEffectsPermitted || permittedSideEffects.has(injectable),
    getDecorators: ({ injectable, token }, kind) => extensions.getFor(injectable, token, kind),
    createDi: (registration) => createDi(operations, registration),
    createDi2: (registration) => createDi2(operations, registration),
  });
  // Decorators and callbacks are injectables themselves, so their instances come from the same
  // `getInstance`, without parameters.
  const extensions = createExtensions(registry, (registration) => getInstance(registration, []));
  const { register, deregister, purge } = createRegistering(registry, extensions);

  const getWithMeta = (
    registration: Registration,
    parameters: readonly unknown[],
  ): WithMeta<unknown> => ({
    instance: getInstance(registration, parameters),
    meta: { id: registration.id },
  });

  // What is registered or leaves while instances are made is not among them.
  const getAllRelated = (alias: Alias) => Array.from(registry.getRelated(alias));

  const operations: Operations = {
    inject: (source, alias, parameters) => getInstance(getOne(alias, source), parameters),
    injectWithMeta: (source, alias, parameters) => getWithMeta(getOne(alias, source), parameters),
    // Takes no source, unlike `inject`: every related registration is used, whoever asks.
    injectMany: (alias, parameters) =>
      getAllRelated(alias).map((registration) => getInstance(registration, parameters)),
    injectManyWithMeta: (alias, parameters) =>
      getAllRelated(alias).map((registration) => getWithMeta(registration, parameters)),
    register,
    deregister,
    purge: (scope, alias, keyParts) => {
      // Without a scope everything is within. Otherwise it is the scope's own registration or one
      // of its descendants.
      const isWithin = (registration: Registration) =>
        !scope || registration === scope || scope.descendants?.has(registration);
      // A named alias is not filtered by scope, so that a registration outside it is reported
      // below. Without an alias, those outside are just left alone.
      const registrations = alias
        ? getAllRelated(alias)
        : Array.from(registry.all()).filter(isWithin);
      // Looked for before anything is purged, so a refused purge throws away nothing.
      const outsider = registrations.find((registration) => !isWithin(registration));

      if (outsider) {
        throw new Error(
          `Tried to purge "${outsider.id}" from "${scope?.id}", but it is not within its registration context tree.`,
        );
      }

      for (const registration of registrations) {
        purge(registration, keyParts);
      }
    },
    getNumberOfRegistrations: (alias) => getAllRelated(alias).length,
    // Registrations that keep no instances are left out: counts of 2 for "a" and 0 for "b" give `{
    // a: 2 }`.
    getNumberOfInstances: () =>
      Object.fromEntries(
        Array.from(
          registry.all(),
          (registration) => [registration.id, registration.store.list().length] as const,
        ).filter(([, count]) => count > 0),
      ),
    // Counts direct membership only, whereas `isRegisteredBelow` looks through all the scopes
    // around a registration.
    isRegisteredIn: (scope, alias) =>
      getAllRelated(alias).some((registration) => registration.scope === scope),
    isRegisteredBelow: (scope, alias) =>
      getAllRelated(alias).some(
        (registration) => !scope || getScopes(registration).includes(scope),
      ),
  };

  // Checked before `toRegistration`, so that asking about a scope that isn't registered answers
  // false instead of throwing.
  const isScopeThere = (scope: Injectable | RootScope) =>
    scope.aliasType === "container" || registry.get(scope) !== undefined;

  const toRegistration = (scope: Injectable | RootScope) => {
    // The container has no registration of its own; undefined stands for it in `operations`.
    if (scope.aliasType === "container") {
      return undefined;
    }

    const registration = registry.get(scope);

    if (!registration) {
      throw new Error(`Tried to look into the scope of "${scope.id}", but it is not registered.`);
    }

    return registration;
  };

  const second = createInjecting2(operations, undefined);

  // Both forms are plain functions at run time, so the flag records whether `instantiate` takes
  // the parameters along with the di or returns a function that takes them.
  const firstForm = (instantiate: unknown) =>
    ({ isSecondForm: false, instantiate: instantiate as AnyFunction }) as const;
  const secondForm = (instantiate: unknown) =>
    ({ isSecondForm: true, instantiate: instantiate as AnyFunction }) as const;

  const container = {
    ...createDi(operations, undefined),
    id,
    aliasType: "container",
    inject2: second.inject,
    injectMany2: second.injectMany,
    injectWithMeta2: second.injectWithMeta,
    injectManyWithMeta2: second.injectManyWithMeta,
    injectMaybe2: second.injectMaybe,
    injectMaybeWithMeta2: second.injectMaybeWithMeta,
    override: (alias: Alias, instantiate: unknown) => overrides.set(alias, firstForm(instantiate)),
    override2: (alias: Alias, instantiate: unknown) =>
      overrides.set(alias, secondForm(instantiate)),
    earlyOverride: (injectable: Injectable, instantiate: unknown) =>
      overrides.setEarly(injectable, firstForm(instantiate)),
    earlyOverride2: (injectable: Injectable, instantiate: unknown) =>
      overrides.setEarly(injectable, secondForm(instantiate)),
    unoverride: overrides.remove,
    reset: overrides.clear,
    // With an alias, this permits just what is related to it now; an injectable registered later
    // needs another call. Without one, it covers later injectables too.
    permitSideEffects: (alias?: Alias) => {
      if (!alias) {
        areAllSideEffectsPermitted = true;
      }

      for (const { injectable } of alias ? getAllRelated(alias) : []) {
        permittedSideEffects.add(injectable);
      }
    },
    scopedPurge: (scope: Injectable | RootScope, alias?: Alias, ...keyParts: readonly unknown[]) =>
      operations.purge(toRegistration(scope), alias, keyParts),
    purgeAllButOverrides: registry.clear,
    registeredInScopeOf: (scope: Injectable | RootScope, alias: Alias) =>
      isScopeThere(scope) && operations.isRegisteredIn(toRegistration(scope), alias),
    registeredInSubtreeOf: (scope: Injectable | RootScope, alias: Alias) =>
      isScopeThere(scope) && operations.isRegisteredBelow(toRegistration(scope), alias),
    validate: () => assertConsumptionsAreMet(id, registry),
  };

  // The operations know nothing of the types that an alias carries.
  return container as unknown as Container;
};
