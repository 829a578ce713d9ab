/*
 * Sets up the details of a runtime class: its handler, its pod overhead and node selector as
 * badges, and a table of tolerations.
 */
import { stringifyLabels } from "#kube/api/kube-object.ts";
import { RuntimeClass } from "#kube/kinds/runtime-class/runtime-class.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toBadges } from "#resources/details/page/values.tsx";
import { TolerationsTable } from "#resources/details/workloads/page/tolerations-table.tsx";

export const runtimeClassDetailsInjectable = getKindDetails(RuntimeClass, {
  firstRows: [["Handler", ({ object }) => object.handler]],
  rows: [
    ["Pod Overhead", ({ object }) => toBadges(stringifyLabels(object.overhead?.podFixed))],
    ["Node Selector", ({ object }) => toBadges(stringifyLabels(object.scheduling?.nodeSelector))],
  ],
  sections: [
    {
      title: "Tolerations",
      orderNumber: 10,
      // It receives the object itself, whereas `Component` receives props that hold the object.
      // Missing and empty tolerations both hide the section.
      isVisible: ({ scheduling }) => Boolean(scheduling?.tolerations?.length),
      Component: ({ object }) => <TolerationsTable tolerations={object.scheduling?.tolerations} />,
    },
  ],
});
