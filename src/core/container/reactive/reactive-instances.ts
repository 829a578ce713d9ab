/*
 * Turns the container's plain injections into MobX computed values. Each token that is injected
 * reactively has an atom: a computed list observes it, and the callbacks for registration and
 * deregistration report it as changed. The atoms live in an injectable of their own, so that both
 * sides reach the same ones through the container.
 */
import { computed, createAtom, type IAtom, type IComputedValue } from "mobx";
import type { Alias, Injectable } from "../alias.ts";
import type { Di, WithMeta } from "../di.ts";
import { deregistrationCallbackToken, registrationCallbackToken } from "../extension-tokens.ts";
import {
  getInjectable,
  getKeyedSingletonCompositeKey,
  lifecycleEnum,
  make,
} from "../injectable.ts";
import { type AnyToken, getAncestors } from "../injection-token.ts";

/** An injection: of what, and with which parameters. */
export type Injection = { readonly injectionToken: Alias; readonly args: readonly unknown[] };

/** Gives a value that follows what an injection gives. */
export type ReactiveInjectionInjectable = Injectable<
  (injection: Injection) => IComputedValue<unknown>
>;

export const atomsInjectable = make("atoms-by-token-for-reactive-instances", () => {
  // Held weakly, so an atom does not keep its token alive.
  const atoms = new WeakMap<Alias, IAtom>();

  return {
    get: (token: Alias) => atoms.get(token),
    getOrCreate: (token: Alias) => {
      const atom = atoms.get(token) ?? createAtom(`reactivity-for-${token.id}`);
      atoms.set(token, atom);

      return atom;
    },
  };
});

/** One instance for each token with its parameters. */
export const perInjection = lifecycleEnum.keyedSingleton({
  // The key is made of the token followed by the arguments, so separate injection objects with the
  // same token and arguments lead to one computed value.
  getInstanceKey: (_di: Di, { injectionToken, args }: Injection) =>
    getKeyedSingletonCompositeKey(injectionToken, ...args),
});

const getReactiveInstances = <Instance>(
  di: Di,
  { injectionToken }: Injection,
  inject: () => Instance[],
): IComputedValue<Instance[]> => {
  const atom = di.inject(atomsInjectable).getOrCreate(injectionToken);

  return computed(() => {
    // An empty list may read nothing observable, and without this it would have no dependency to
    // wake it at the first registration.
    atom.reportObserved();
    // Injecting inside the computed value also tracks the observables that instances read while
    // they are made.
    let instances = inject();

    // Making them may have registered others, of which MobX does not tell who is just computing.
    while (instances.length !== di.getNumberOfRegistrations(injectionToken)) {
      // If the first pass gives one instance and that one registered another, the lengths are 1
      // and 2, and a further pass gives both. The loop relies on `inject` giving one instance for
      // each registration.
      instances = inject();
    }

    return instances;
  });
};

/** The instances of everything registered on a token, as a value that follows the registrations. */
export const reactiveInstancesInjectable = getInjectable({
  id: "reactive-instances",
  lifecycle: perInjection,
  instantiate: (di, injection: Injection) =>
    getReactiveInstances<unknown>(di, injection, () =>
      di.injectMany(injection.injectionToken, ...(injection.args as never)),
    ),
});

export const reactiveInstancesWithMetaInjectable = getInjectable({
  id: "reactive-instances-with-meta",
  lifecycle: perInjection,
  instantiate: (di, injection: Injection) =>
    getReactiveInstances<WithMeta<unknown>>(di, injection, () =>
      di.injectManyWithMeta(injection.injectionToken, ...(injection.args as never)),
    ),
});

const invalidate = (di: Di) => {
  const atoms = di.inject(atomsInjectable);

  return (_injectable: Injectable, token: AnyToken | undefined) => {
    // A registration on `token.for("x")` changes the lists of that token and of `token` itself,
    // since a general token includes its specialised ones.
    for (const ancestor of getAncestors(token)) {
      // `get` and not `getOrCreate`: a token without an atom has no reactive list to tell.
      atoms.get(ancestor)?.reportChanged();
    }
  };
};

/**
 * The callback is told after `registry.add`, so a list that recomputes at once already finds the
 * new registration.
 */
export const invalidateOnRegisterInjectable = getInjectable({
  id: "invalidate-reactive-instances-on-register",
  injectionToken: registrationCallbackToken,
  instantiate: invalidate,
});

export const invalidateOnDeregisterInjectable = getInjectable({
  id: "invalidate-reactive-instances-on-deregister",
  injectionToken: deregistrationCallbackToken,
  instantiate: invalidate,
});
