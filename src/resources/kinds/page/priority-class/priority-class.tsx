/*
 * Declares the list and the details of PriorityClasses from one shared kind bunch. The same three
 * facts appear in both, and the details add the description.
 */
import { priorityClassKindBunch } from "#kube/kinds/priority-class/priority-class.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

/**
 * The global default is turned into text here, so the column reads "true" or "false", while the
 * details say "Yes" or "No".
 */
export const priorityClassBunch = getKindList(priorityClassKindBunch, {
  columns: [
    ["Value", 120, (priorityClass) => priorityClass.value],
    ["Global Default", 120, (priorityClass) => String(priorityClass.globalDefault ?? false)],
    ["Preemption Policy", 180, (priorityClass) => priorityClass.preemptionPolicy],
  ],
});

/**
 * Renames the general members of the bunch for this kind; the table id and the table kind are the
 * same value.
 */
export const {
  kind: priorityClassTableId,
  kind: priorityClassesTableKind,
  columnInjectionToken: priorityClassColumnInjectionToken,
  showTabBunch: showPriorityClassesTabBunch,
  showTabInjectionToken: showPriorityClassesTabInjectionToken,
  navigationTargetKind: priorityClassesNavigationTargetKind,
  navigateToInjectionToken: navigateToPriorityClassesInjectionToken,
} = priorityClassBunch;

export const priorityClassDetailsInjectable = getKindDetails(priorityClassKindBunch, {
  firstRows: [["Value", ({ object }) => object.value]],
  rows: [
    ["Description", ({ object }) => object.description],
    ["Global Default", ({ object }) => (object.globalDefault ? "Yes" : "No")],
    ["Preemption Policy", ({ object }) => object.preemptionPolicy],
  ],
});
