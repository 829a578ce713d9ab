/*
 * Registers what the operations module exports as one feature, so that a process gets the shared
 * functions by depending on it.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import * as operations from "./operations.ts";

/** Lets both processes add repositories. */
export const helmRepositoryOperationsFeature = getFeature({
  id: "helm-repository-operations",
  register: (di) => registerInjectablesFromModules(di, [operations]),
});
