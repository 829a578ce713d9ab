import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { kubeObjectDetailsPanelFeature } from "#resources/details/page/feature.ts";
import { kubeObjectMenuFeature } from "#resources/object-menu/page/feature.ts";
import { spinnerFeature } from "#ui/components/indicators/feature.ts";
import { tableFeature, tableStateFeature } from "#ui/components/table/feature.ts";
import * as clusterPage from "./cluster-page.tsx";
import * as columnVisibilityMenu from "./column-visibility-menu.tsx";
import * as focusAfterDetails from "./focus-after-details.ts";

/** Lists of anything, and those of Kubernetes objects. */
export const itemObjectListFeature = getFeature({
  id: "item-object-list",
  register: (di) => registerInjectablesFromModules(di, [clusterPage, columnVisibilityMenu]),
  dependencies: [spinnerFeature, tableFeature, tableStateFeature, timersFeature],
});

/** Lists whose rows lead to details and have menus. */
export const kubeObjectListLayoutFeature = getFeature({
  id: "kube-object-list-layout",
  register: (di) => registerInjectablesFromModules(di, [focusAfterDetails]),
  dependencies: [itemObjectListFeature, kubeObjectDetailsPanelFeature, kubeObjectMenuFeature],
});
