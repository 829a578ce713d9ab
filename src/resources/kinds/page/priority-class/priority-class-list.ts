import {
  PriorityClass,
  priorityClassStoreInjectionToken,
} from "#kube/kinds/priority-class/priority-class.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const priorityClassBunch = getKindList({
  id: "priority-classes",
  kindClass: PriorityClass,
  storeInjectionToken: priorityClassStoreInjectionToken,
  columns: [
    ["Value", 120, (priorityClass) => priorityClass.value],
    ["Global default", 120, (priorityClass) => String(priorityClass.globalDefault ?? false)],
    ["Preemption policy", 160, (priorityClass) => priorityClass.preemptionPolicy],
  ],
});

export const priorityClassTableId = priorityClassBunch.kind;
export const priorityClassColumnInjectionToken =
  priorityClassBunch.contributables.columnInjectionToken;
