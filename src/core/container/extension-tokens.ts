import type { Alias, Factory, FactoryFor, Injectable } from "./alias.ts";
import type { Di, Di2 } from "./di.ts";
import { type AnyToken, getInjectionToken2, type InjectionToken2 } from "./injection-token.ts";

// What is registered here changes how the container itself works. Decorators and purge callbacks are
// registered on the token specialised by what they are for: an injectable, a token, or a tag.

type Instantiate<SomeAlias extends Alias> = SomeAlias["aliasType"] extends
  | "injectable2"
  | "injection-token2"
  ? (di: Di2) => FactoryFor<SomeAlias>
  : (di: Di, ...parameters: Parameters<FactoryFor<SomeAlias>>) => ReturnType<FactoryFor<SomeAlias>>;

export type InstantiationDecorator<SomeAlias extends Alias> = (
  instantiate: Instantiate<SomeAlias>,
) => Instantiate<SomeAlias>;

/**
 * Wraps how an instance comes about:
 *
 *     injectionToken: instantiationDecoratorToken.for(startApplicationInjectionToken),
 *     instantiate: () => () => (instantiate) => (di) => {
 *       const start = instantiate(di);
 *
 *       return async () => { await whenReady(); await start(); };
 *     },
 */
export const instantiationDecoratorToken = getInjectionToken2<
  () => (instantiate: Factory) => Factory
>({ id: "instantiation-decorator", cardinality: "zero-or-many" })(
  <SomeAlias extends Alias>(target: SomeAlias) =>
    getInjectionToken2<() => InstantiationDecorator<SomeAlias>>({
      id: `instantiation-decorator/${target.id}`,
      speciality: target,
      cardinality: "zero-or-many",
    })(),
);

export type Register = (injectable: Injectable) => void;

/** Wraps the registering of an injectable. The decorator may register it at once, later or never. */
export const registrationDecoratorToken = getInjectionToken2<
  () => (register: Register) => Register
>({
  id: "registration-decorator",
  cardinality: "zero-or-many",
})();

export const deregistrationDecoratorToken = getInjectionToken2<
  () => (deregister: Register) => Register
>({ id: "deregistration-decorator", cardinality: "zero-or-many" })();

type RegistrationCallback = (injectable: Injectable, token: AnyToken | undefined) => void;

/** Called after every registration in the container. */
export const registrationCallbackToken = getInjectionToken2<() => RegistrationCallback>({
  id: "registration-callback",
  cardinality: "zero-or-many",
})();

/** Called after every deregistration in the container. */
export const deregistrationCallbackToken = getInjectionToken2<() => RegistrationCallback>({
  id: "deregistration-callback",
  cardinality: "zero-or-many",
})();

/** Called with each instance that is thrown away, when it can be listed. */
export const instancePurgeCallbackToken = getInjectionToken2<
  () => (purged: { readonly instance: unknown }) => void
>({ id: "instance-purge-callback", cardinality: "zero-or-many" })(
  <SomeAlias extends Alias>(
    target: SomeAlias,
  ): InjectionToken2<
    () => (purged: { readonly instance: ReturnType<FactoryFor<SomeAlias>> }) => void
  > =>
    getInjectionToken2<
      () => (purged: { readonly instance: ReturnType<FactoryFor<SomeAlias>> }) => void
    >({
      id: `instance-purge-callback/${target.id}`,
      speciality: target,
      cardinality: "zero-or-many",
    })(),
);
