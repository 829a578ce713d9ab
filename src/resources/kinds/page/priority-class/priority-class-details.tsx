/*
 * Describes the details of a PriorityClass, with its value on top; a class that doesn't set the
 * global default reads "No".
 */
import { PriorityClass } from "#kube/kinds/priority-class/priority-class.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";

export const priorityClassDetailsInjectable = getKindDetails(PriorityClass, {
  firstRows: [["Value", ({ object }) => object.value]],
  rows: [
    ["Description", ({ object }) => object.description],
    ["Global Default", ({ object }) => (object.globalDefault ? "Yes" : "No")],
    ["Preemption Policy", ({ object }) => object.preemptionPolicy],
  ],
});
