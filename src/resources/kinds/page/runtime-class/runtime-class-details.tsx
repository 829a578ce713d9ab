import { stringifyLabels } from "#kube/api/kube-object.ts";
import { RuntimeClass } from "#kube/kinds/runtime-class/runtime-class.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toBadges } from "#resources/details/page/values.tsx";
import { toTolerations } from "#resources/details/workloads/page/workload-sections.tsx";

export const runtimeClassDetailsInjectable = getKindDetails(RuntimeClass, {
  firstRows: [["Handler", ({ object }) => object.handler]],
  rows: [
    ["Pod Overhead", ({ object }) => toBadges(stringifyLabels(object.overhead?.podFixed))],
    ["Node Selector", ({ object }) => toBadges(stringifyLabels(object.scheduling?.nodeSelector))],
    ["Tolerations", ({ object }) => toTolerations(object.scheduling?.tolerations ?? [])],
  ],
});
