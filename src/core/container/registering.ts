import { disposer } from "#core/utilities/events/disposer.ts";
import type { Injectable } from "./alias.ts";
import { getInjectablesOf, type Registrable } from "./bunch.ts";
import type { CompositeKey } from "./composite-map.ts";
import {
  deregistrationCallbackToken,
  deregistrationDecoratorToken,
  instancePurgeCallbackToken,
  type Register,
  registrationCallbackToken,
  registrationDecoratorToken,
} from "./extension-tokens.ts";
import type { Extensions } from "./extensions.ts";
import type { AnyToken } from "./injection-token.ts";
import { type Registration, type Registry, resolveToken } from "./registry.ts";

/** Lets injectables in and out of a container, past the decorators and callbacks that want to know. */
export const createRegistering = (registry: Registry, extensions: Extensions) => {
  const decorate = (
    injectable: Injectable,
    token: AnyToken | undefined,
    kind: AnyToken,
    register: Register,
  ): Register =>
    extensions
      .getFor(injectable, token, kind)
      .reduce<Register>((inner, decorator) => decorator(inner) as Register, register);

  const register = (scope: Registration | undefined, items: readonly Registrable[]) => {
    const registerInScope: Register = (injectable) =>
      extensions.tell(registrationCallbackToken, registry.add(injectable, scope));

    for (const injectable of getInjectablesOf(items)) {
      const token = resolveToken(injectable, scope);
      decorate(injectable, token, registrationDecoratorToken, registerInScope)(injectable);
    }
  };

  const deregister = (items: readonly Registrable[]) => {
    for (const injectable of getInjectablesOf(items)) {
      getDeregister(injectable)(injectable);
    }
  };

  const getDeregister = (injectable: Injectable) =>
    decorate(
      injectable,
      registry.get(injectable)?.token,
      deregistrationDecoratorToken,
      deregisterWithDescendants,
    );

  const deregisterWithDescendants: Register = (injectable) => {
    const registration = registry.get(injectable);

    if (!registration) {
      throw new Error(`Tried to deregister "${injectable.id}", but it is not registered.`);
    }

    // A decorator that the scope itself registered may leave before what it decorates, so all are
    // gathered first.
    const deregisterDescendants = Array.from(
      registration.descendants ?? [],
      ({ injectable: below }) => {
        const deregisterBelow = getDeregister(below);

        return () => {
          if (registry.get(below)) {
            deregisterBelow(below);
          }
        };
      },
    );

    // What fails to clean up must not stay, nor keep the rest of its scope.
    const deregisterAll = disposer(
      ...deregisterDescendants,
      () => purge(registration),
      () => registry.remove(registration),
      () => extensions.tell(deregistrationCallbackToken, registration),
    );
    deregisterAll();
  };

  /** Throws away the instances whose key begins with the given parts, or all of them. */
  const purge = (registration: Registration, keyParts: CompositeKey = []) => {
    const purged = registry.getAllOn(instancePurgeCallbackToken)
      ? registration.store.list(keyParts)
      : [];

    registration.store.delete(keyParts);

    if (keyParts.length === 0) {
      registration.factory = undefined;
    }

    extensions.tellPurged(registration, purged);
  };

  return { register, deregister, purge };
};
