/*
 * Registers the list and the details of runtime classes from one kind bunch. The handler appears
 * in both; overhead, node selector and tolerations appear in the details alone, where the table of
 * tolerations can be replaced through an injection token.
 */
import { stringifyLabels } from "#kube/api/kube-object.ts";
import { runtimeClassKindBunch } from "#kube/kinds/runtime-class/runtime-class.ts";
import { runtimeClassTolerationsComponentInjectionToken } from "#resources/details/items/replaceable-views.ts";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { replaceable } from "#resources/details/page/replaceable.tsx";
import { toBadges } from "#resources/details/page/values.tsx";
import { TolerationsTable } from "#resources/details/workloads/page/tolerations-table.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const runtimeClassBunch = getKindList(runtimeClassKindBunch, {
  columns: [["Handler", 200, (runtimeClass) => runtimeClass.handler]],
});

/**
 * The first two names stand for the same `kind`.
 */
export const {
  kind: runtimeClassTableId,
  kind: runtimeClassesTableKind,
  columnInjectionToken: runtimeClassColumnInjectionToken,
  showTabBunch: showRuntimeClassesTabBunch,
  showTabInjectionToken: showRuntimeClassesTabInjectionToken,
  navigationTargetKind: runtimeClassesNavigationTargetKind,
  navigateToInjectionToken: navigateToRuntimeClassesInjectionToken,
} = runtimeClassBunch;

/**
 * Created once for the module: a component made anew in each render would be a new type to React,
 * which would then remount the table each time.
 */
const Tolerations = replaceable(runtimeClassTolerationsComponentInjectionToken, TolerationsTable);

export const runtimeClassDetailsInjectable = getKindDetails(runtimeClassKindBunch, {
  firstRows: [["Handler", ({ object }) => object.handler]],
  rows: [
    ["Pod Overhead", ({ object }) => toBadges(stringifyLabels(object.overhead?.podFixed))],
    ["Node Selector", ({ object }) => toBadges(stringifyLabels(object.scheduling?.nodeSelector))],
  ],
  sections: [
    {
      title: "Tolerations",
      orderNumber: 10,
      // Called with the object, not with props. A length of 0 and a missing `scheduling` both give
      // false.
      isVisible: ({ scheduling }) => Boolean(scheduling?.tolerations?.length),
      // The table gets an empty list, never undefined, if there are no tolerations.
      Component: ({ object }) => <Tolerations tolerations={object.scheduling?.tolerations ?? []} />,
    },
  ],
});
