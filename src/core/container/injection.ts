/*
 * Resolves an alias to one registration and makes instances from registrations. `getOne` picks the
 * registration. `getInstance` derives the instance key, returns what the store keeps under it, or
 * else runs the factory from `getFactory`, which applies overrides and decorators, and stores the
 * result. Factories of the second form and instances are both made inside `instantiateOnPath`,
 * whose shared `path` shows when something needs itself.
 */
import type { Alias, Injectable } from "./alias.ts";
import { type CompositeKey, keyBeginsWith } from "./composite-map.ts";
import type { Di, Di2 } from "./di.ts";
import { instantiationDecoratorToken } from "./extension-tokens.ts";
import { getKeyParts } from "./injectable.ts";
import type { AnyToken } from "./injection-token.ts";
import type { Registration, Registry } from "./registry.ts";

export type AnyFunction = (...parameters: readonly unknown[]) => unknown;

/** A function in the place of an injectable's own `instantiate`, in the form of the one who wrote it. */
export type Override = { readonly isSecondForm: boolean; readonly instantiate: AnyFunction };

type Step = { readonly registration: Registration; readonly key: CompositeKey };

/** Finds what an alias stands for, and makes and keeps its instances. */
export const createInjection = ({
  registry,
  getOverride,
  mayCauseSideEffects,
  getDecorators,
  createDi,
  createDi2,
}: {
  registry: Registry;
  getOverride: (injectable: Injectable) => Override | undefined;
  mayCauseSideEffects: (injectable: Injectable) => boolean;
  getDecorators: (registration: Registration, kind: AnyToken) => readonly AnyFunction[];
  createDi: (registration: Registration) => Di;
  createDi2: (registration: Registration) => Di2;
}) => {
  /** What is being instantiated right now, the outermost first. */
  const path: Step[] = [];

  // Held weakly, so that an entry here doesn't keep a dropped registration alive.
  const dis = new WeakMap<Registration, Di>();

  const getDi = (registration: Registration) => {
    const di = dis.get(registration) ?? createDi(registration);
    dis.set(registration, di);

    return di;
  };

  const instantiateOnPath = (step: Step, instantiate: () => unknown) => {
    // Equal lengths turn the prefix test into one for equal keys. An injectable may thus reach
    // itself with other parameters: 3 -> 2 passes, 3 -> 2 -> 3 throws.
    const start = path.findIndex(
      ({ registration, key }) =>
        registration === step.registration &&
        key.length === step.key.length &&
        keyBeginsWith(key, step.key),
    );

    if (start >= 0) {
      // Leaves out what led to the cycle: with a, b, c on the path, injecting b again reports b ->
      // c -> b.
      const ids = [...path.slice(start), step].map(({ registration }) => `"${registration.id}"`);
      throw new Error(`Tried to inject ${ids[0]} in a cycle: ${ids.join(" -> ")}.`);
    }

    path.push(step);

    try {
      return instantiate();
    } finally {
      // Also runs when instantiation throws. A step left behind would make the next attempt look
      // like a cycle.
      path.pop();
    }
  };

  const getFactory = (registration: Registration): AnyFunction => {
    if (registration.factory) {
      return registration.factory;
    }

    const { injectable } = registration;
    // An override brings its own form along, as the form decides whether the function takes the
    // parameters itself or returns a factory for them.
    const { isSecondForm, instantiate } = getOverride(injectable) ?? {
      isSecondForm: injectable.aliasType === "injectable2",
      instantiate: injectable.instantiate as AnyFunction,
    };

    // The first decorator wraps the original function, and the last one ends up outermost.
    const decorated = getDecorators(registration, instantiationDecoratorToken).reduce(
      (inner, decorate) => decorate(inner) as AnyFunction,
      instantiate,
    );

    if (!isSecondForm) {
      return (...parameters) => decorated(getDi(registration), ...parameters);
    }

    // The second form runs `instantiate` once and keeps the factory. Overrides and decorators
    // added later have no effect while `factory` is set.
    registration.factory = instantiateOnPath({ registration, key: isFactoryKey }, () =>
      decorated(createDi2(registration)),
    ) as AnyFunction;

    return registration.factory;
  };

  const getInstance = (registration: Registration, parameters: readonly unknown[]): unknown => {
    const key = getInstanceKey(registration, parameters, getDi);
    // The store wraps its instances, so a kept undefined still counts as kept.
    const kept = key && registration.store.get(key);

    if (kept) {
      return kept.instance;
    }

    const { injectable } = registration;

    // Comes after the lookup, so an instance that is already kept is still given out. An override
    // lifts the check, because the injectable's own `instantiate` then doesn't run.
    if (
      injectable.causesSideEffects &&
      !getOverride(injectable) &&
      !mayCauseSideEffects(injectable)
    ) {
      throw new Error(
        `Tried to inject "${registration.id}", which causes side effects, while they are prevented. Override it, or permit them.`,
      );
    }

    registration.isInjected = true;

    // Without a key nothing is kept, but the parameters still identify the step for finding
    // cycles.
    const instance = instantiateOnPath({ registration, key: key ?? parameters }, () =>
      getFactory(registration)(...parameters),
    );

    // Reached only when instantiation succeeded: after an error nothing is kept, and the next
    // injection tries again.
    if (key) {
      registration.store.set(key, instance);
    }

    return instance;
  };

  const getOne = (alias: Alias, source: Registration | undefined): Registration =>
    registry.get(alias as Injectable) ?? getOneOnToken(alias, source);

  const getOneOnToken = (alias: Alias, source: Registration | undefined): Registration => {
    // Taking two elements is enough to tell none, one and several apart.
    const registrations = registry.getRelated(alias);
    const [first, second] = registrations;

    if (first && !second && !(alias as AnyToken).abstract) {
      return first;
    }

    const toInject = `Tried to inject "${alias.id}"${source ? ` into "${source.id}"` : ""}`;

    if ((alias as AnyToken).abstract) {
      throw new Error(
        `${toInject}, but it is abstract. Use ".for(specifier)" for a concrete token.`,
      );
    }

    if (!first) {
      throw new Error(`${toInject}, but nothing is registered for it.`);
    }

    const ids = Array.from(registrations, ({ id }) => `"${id}"`).join(", ");
    throw new Error(`${toInject}, but there is more than one registration for it: ${ids}.`);
  };

  return { getInstance, getOne };
};

// Sets the making of a factory apart from the making of an instance without parameters.
const isFactoryKey = [Symbol("factory")];

const singletonKey: CompositeKey = [];

/** The key that an instance is kept under; none when it isn't kept. */
const getInstanceKey = (
  registration: Registration,
  parameters: readonly unknown[],
  getDi: (registration: Registration) => Di,
): CompositeKey | undefined => {
  const { aliasType, transient, lifecycle } = registration.injectable;

  // The parameter list is itself the key: a call with ("a", 1) is kept under ["a", 1], and one
  // without parameters under the empty key.
  if (aliasType === "injectable2") {
    return transient ? undefined : parameters;
  }

  if (!lifecycle || lifecycle.id === "singleton") {
    return singletonKey;
  }

  return isKeyed(lifecycle)
    ? getKeyParts(lifecycle.getInstanceKey(getDi(registration), parameters[0]))
    : undefined;
};

type KeyedLifecycle = { readonly getInstanceKey: (di: Di, parameter: unknown) => unknown };

const isKeyed = (lifecycle: object): lifecycle is KeyedLifecycle => "getInstanceKey" in lifecycle;
