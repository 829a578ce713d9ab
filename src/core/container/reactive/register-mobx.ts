/*
 * Registers all the parts of reactive injection in a container as one step: the atoms, the lists,
 * the injectables for both forms of token and the callbacks that invalidate.
 */
import { runInAction } from "mobx";
import type { Di } from "../di.ts";
import {
  computedInjectManyForms,
  computedInjectManyWithMetaForms,
} from "./computed-inject-many.ts";
import {
  computedInjectMaybeForms,
  computedInjectMaybeInternalInjectable,
  computedInjectMaybeWithMetaForms,
  computedInjectMaybeWithMetaInternalInjectable,
} from "./computed-inject-maybe.ts";
import {
  atomsInjectable,
  invalidateOnDeregisterInjectable,
  invalidateOnRegisterInjectable,
  reactiveInstancesInjectable,
  reactiveInstancesWithMetaInjectable,
} from "./reactive-instances.ts";

/** Lets a container give injections as values that follow registrations. Does nothing the second time. */
export const registerMobX = (di: Pick<Di, "hasRegistrations" | "register">): void => {
  // The atoms stand for the whole set, as everything is registered in the one call below.
  if (di.hasRegistrations(atomsInjectable)) {
    return;
  }

  // Once the callbacks are in, registrations can report changes, and the action holds any reaction
  // back until the set is complete.
  runInAction(() =>
    di.register(
      atomsInjectable,
      reactiveInstancesInjectable,
      reactiveInstancesWithMetaInjectable,
      computedInjectManyForms,
      computedInjectManyWithMetaForms,
      computedInjectMaybeForms,
      computedInjectMaybeWithMetaForms,
      computedInjectMaybeInternalInjectable,
      computedInjectMaybeWithMetaInternalInjectable,
      invalidateOnRegisterInjectable,
      invalidateOnDeregisterInjectable,
    ),
  );
};
