import type { Alias, Injectable, ScopeIds } from "./alias.ts";
import { type AnyToken, getAncestors, isInjectionToken } from "./injection-token.ts";
import { InstanceStore } from "./instance-store.ts";

/** A registered injectable, with all that the container knows of it. */
export type Registration = {
  readonly injectable: Injectable;
  /** The ids of the scopes and the injectable's own, joined by ":". */
  readonly id: string;
  readonly token: AnyToken | undefined;
  /** The registration of the injectable that registered this one; nothing for one at the top. */
  readonly scope: Registration | undefined;
  /** Everything registered below this one, in the order of registration. */
  descendants: Set<Registration> | undefined;
  readonly store: InstanceStore;
  /** The factory of an injectable of the second form, once that was instantiated. */
  factory: ((...parameters: readonly unknown[]) => unknown) | undefined;
  isInjected: boolean;
};

/** The registered injectables, with their scopes and tokens. */
export type Registry = ReturnType<typeof createRegistry>;

export const createRegistry = (
  onEvict: (registration: Registration, instance: unknown) => void,
) => {
  const byInjectable = new Map<Injectable, Registration>();
  const byId = new Map<string, Registration>();
  const byToken = new Map<Alias, Set<Registration>>();

  const add = (injectable: Injectable, scope: Registration | undefined): Registration => {
    if (!injectable.id) {
      throw new Error("Tried to register injectable without ID.");
    }

    const registration = createRegistration(injectable, scope, onEvict);
    assertCanBeAdded(registration);

    byInjectable.set(injectable, registration);
    byId.set(registration.id, registration);

    for (let ancestor = registration.scope; ancestor; ancestor = ancestor.scope) {
      ancestor.descendants ??= new Set();
      ancestor.descendants.add(registration);
    }

    for (let token = registration.token; token; token = token.specificTokenOf) {
      const registrations = byToken.get(token);

      if (registrations) {
        registrations.add(registration);
      } else {
        byToken.set(token, new Set([registration]));
      }
    }

    return registration;
  };

  const remove = (registration: Registration) => {
    byInjectable.delete(registration.injectable);
    byId.delete(registration.id);

    for (const ancestor of getScopes(registration)) {
      ancestor.descendants?.delete(registration);
    }

    for (const token of getAncestors(registration.token)) {
      const registrations = byToken.get(token);
      registrations?.delete(registration);

      if (registrations?.size === 0) {
        byToken.delete(token);
      }
    }
  };

  const assertCanBeAdded = ({ injectable, id, token, scope }: Registration) => {
    if (scope && byInjectable.get(scope.injectable) !== scope) {
      throw new Error(
        `Tried to register injectable "${id}", but its scope "${scope.id}" is not registered any more.`,
      );
    }

    const sameInjectable = byInjectable.get(injectable);

    if (sameInjectable) {
      throw new Error(`Tried to register same injectable multiple times: "${sameInjectable.id}"`);
    }

    if (byId.has(id)) {
      throw new Error(`Tried to register multiple injectables for ID "${id}"`);
    }

    if (!token) {
      return;
    }

    const toRegister = `Tried to register injectable "${id}" with injection token "${token.id}"`;

    if (token.cardinality === "one" || token.cardinality === "zero-or-one") {
      for (const other of byToken.get(token) ?? []) {
        if (other.token === token) {
          throw new Error(
            `${toRegister}, but its cardinality "${token.cardinality}" allows at most one registration and "${other.id}" is already registered.`,
          );
        }
      }
    }

    if (token.abstract) {
      throw new Error(
        `${toRegister}, but it is abstract. Use ".for(specifier)" for a concrete token.`,
      );
    }
  };

  const getRelated = (alias: Alias): Iterable<Registration> => {
    const registration = byInjectable.get(alias as Injectable);

    return registration ? [registration] : (byToken.get(alias) ?? []);
  };

  return {
    add,
    remove,
    get: (injectable: Injectable) => byInjectable.get(injectable),
    /** The injectable itself, or all that is registered on the token or one specialised from it. */
    getRelated,
    /** Nothing when nothing is registered on the token. */
    getAllOn: (token: AnyToken) => byToken.get(token),
    all: () => byInjectable.values(),
    clear: () => {
      byInjectable.clear();
      byId.clear();
      byToken.clear();
    },
  };
};

const createRegistration = (
  injectable: Injectable,
  scope: Registration | undefined,
  onEvict: (registration: Registration, instance: unknown) => void,
): Registration => {
  const token = resolveToken(injectable, scope);

  const registration: Registration = {
    injectable,
    id: scope ? `${scope.id}:${injectable.id}` : injectable.id,
    token,
    scope,
    descendants: undefined,
    store: new InstanceStore(injectable.maxCacheSize ?? token?.maxCacheSize ?? 0, (instance) =>
      onEvict(registration, instance),
    ),
    factory: undefined,
    isInjected: false,
  };

  return registration;
};

/** The token that an injectable goes on in a scope: it may depend on the ids of the scopes. */
export const resolveToken = (
  { injectionToken }: Injectable,
  scope: Registration | undefined,
): AnyToken | undefined =>
  // A component can be a token, so a function isn't always one that makes it.
  typeof injectionToken === "function" && !isInjectionToken(injectionToken)
    ? (injectionToken({ scopeIds: scope ? getScopedId(scope) : [] }) as AnyToken)
    : (injectionToken as AnyToken | undefined);

/** The scopes around a registration, the innermost first. */
export const getScopes = (registration: Registration): readonly Registration[] => {
  const scopes: Registration[] = [];

  for (let scope = registration.scope; scope; scope = scope.scope) {
    scopes.push(scope);
  }

  return scopes;
};

export const getScopeIds = (registration: Registration): ScopeIds =>
  getScopes(registration)
    .map((scope) => scope.injectable.id)
    .reverse();

export const getScopedId = (registration: Registration): ScopeIds => [
  ...getScopeIds(registration),
  registration.injectable.id,
];
