import { runInAction } from "mobx";
import type { Di } from "../di.ts";
import {
  computedInjectMany2Injectable,
  computedInjectManyInjectable,
  computedInjectManyWithMeta2Injectable,
  computedInjectManyWithMetaInjectable,
} from "./computed-inject-many.ts";
import {
  computedInjectMaybe2Injectable,
  computedInjectMaybeInjectable,
  computedInjectMaybeInternalInjectable,
  computedInjectMaybeWithMeta2Injectable,
  computedInjectMaybeWithMetaInjectable,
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
  if (di.hasRegistrations(atomsInjectable)) {
    return;
  }

  runInAction(() =>
    di.register(
      atomsInjectable,
      reactiveInstancesInjectable,
      reactiveInstancesWithMetaInjectable,
      computedInjectManyInjectable,
      computedInjectManyWithMetaInjectable,
      computedInjectMany2Injectable,
      computedInjectManyWithMeta2Injectable,
      computedInjectMaybeInjectable,
      computedInjectMaybe2Injectable,
      computedInjectMaybeWithMetaInjectable,
      computedInjectMaybeWithMeta2Injectable,
      computedInjectMaybeInternalInjectable,
      computedInjectMaybeWithMetaInternalInjectable,
      invalidateOnRegisterInjectable,
      invalidateOnDeregisterInjectable,
    ),
  );
};
