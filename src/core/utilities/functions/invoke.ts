/*
 * Small adapters that turn "call this" into a callback for array methods and event handlers,
 * fixing beforehand which arguments are passed on.
 */
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import type { AnyFunction } from "#core/utilities/values/types.ts";

/** `cleanUps.forEach(invoke)` */
export const invoke = <Outcome>(toBeInvoked: () => Outcome): Outcome => toBeInvoked();

/** `listeners.forEach(invokeWith(event))` */
export const invokeWith =
  <Arguments extends readonly unknown[]>(...args: Arguments) =>
  <Outcome>(toBeInvoked: (...args: Arguments) => Outcome): Outcome =>
    toBeInvoked(...args);

/** `watches.forEach(invokeField("stop"))` */
export const invokeField =
  <Name extends PropertyKey>(name: Name) =>
  <Outcome>(subject: { readonly [Key in Name]: () => Outcome }): Outcome =>
    subject[name]();

/**
 * Holds one wrapper for each function, so wrapping again gives the same identity. The weak keys
 * let a function that is no longer used be collected with its wrapper.
 */
const ignoring = new WeakMap<AnyFunction, AnyFunction>();

/** A function for callers that pass arguments of no interest: `button.onclick = ignoreArgs(close)` */
export const ignoreArgs = <Outcome>(toBeInvoked: () => Outcome): (() => Outcome) =>
  getOrInsertWith(ignoring, toBeInvoked, () => () => toBeInvoked());
