/*
 * Sets up the list of PriorityClasses, with columns for the value, the global default and the
 * preemption policy.
 */
import {
  PriorityClass,
  priorityClassStoreInjectionToken,
} from "#kube/kinds/priority-class/priority-class.ts";
import { priorityClassesTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

/**
 * An unset global default is shown as "false", where a bare String call would give "undefined".
 */
export const priorityClassBunch = getKindList({
  id: priorityClassesTableKind,
  kindClass: PriorityClass,
  storeInjectionToken: priorityClassStoreInjectionToken,
  columns: [
    ["Value", 120, (priorityClass) => priorityClass.value],
    ["Global Default", 120, (priorityClass) => String(priorityClass.globalDefault ?? false)],
    ["Preemption Policy", 180, (priorityClass) => priorityClass.preemptionPolicy],
  ],
});

/**
 * The bunch's kind doubles as the id of the table.
 */
export const priorityClassTableId = priorityClassBunch.kind;
export const priorityClassColumnInjectionToken =
  priorityClassBunch.contributables.columnInjectionToken;
