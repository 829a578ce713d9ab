/*
 * Registers the list of runtime classes with one column for the handler; no dialog for new objects
 * is given, unlike in the lists of roles and secrets.
 */
import {
  RuntimeClass,
  runtimeClassStoreInjectionToken,
} from "#kube/kinds/runtime-class/runtime-class.ts";
import { runtimeClassesTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const runtimeClassBunch = getKindList({
  id: runtimeClassesTableKind,
  kindClass: RuntimeClass,
  storeInjectionToken: runtimeClassStoreInjectionToken,
  columns: [["Handler", 200, (runtimeClass) => runtimeClass.handler]],
});

/**
 * The same value as the `id` passed above.
 */
export const runtimeClassTableId = runtimeClassBunch.kind;
export const runtimeClassColumnInjectionToken =
  runtimeClassBunch.contributables.columnInjectionToken;
