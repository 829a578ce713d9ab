/*
 * Groups the injectables of lists into two features, one built on the other. The base brings the
 * stores of a page, the column menu and the stylesheet, along with the table and input features
 * they are used with. The second depends on the base and adds details panels, object menus and the
 * return of the focus, so a list without these can do with the base alone.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { computedInjectManySettledFeature } from "#core/container/reactive/computed-inject-many-settled.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { clusterAppearanceStateFeature } from "#kube/clusters/appearance/feature.ts";
import { kubeObjectDetailsPanelFeature } from "#resources/details/page/feature.ts";
import { kubeObjectMenuFeature } from "#resources/object-menu/page/feature.ts";
import { dropDownMenuFeature } from "#ui/components/drop-down-menu/feature.ts";
import { spinnerFeature } from "#ui/components/indicators/feature.ts";
import { inputFeature } from "#ui/components/inputs/feature.ts";
import { confirmDialogFeature } from "#ui/components/modals/feature.ts";
import { tableFeature, tableStateFeature } from "#ui/components/table/feature.ts";
import { cutTextFeature } from "#ui/components/texts/feature.ts";
import * as clusterPage from "./cluster-page.tsx";
import * as columnVisibilityMenu from "./column-visibility-menu.tsx";
import * as focusAfterDetails from "./focus-after-details.ts";
import * as stylesheet from "./stylesheet.ts";

/** Lists of anything, and those of Kubernetes objects. */
export const itemObjectListFeature = getFeature({
  id: "item-object-list",
  register: (di) =>
    registerInjectablesFromModules(di, [clusterPage, columnVisibilityMenu, stylesheet]),
  dependencies: [
    clusterAppearanceStateFeature,
    computedInjectManySettledFeature,
    confirmDialogFeature,
    cutTextFeature,
    dropDownMenuFeature,
    inputFeature,
    spinnerFeature,
    tableFeature,
    tableStateFeature,
    timersFeature,
  ],
});

/** Lists whose rows lead to details and have menus. */
export const kubeObjectListLayoutFeature = getFeature({
  id: "kube-object-list-layout",
  // `focusAfterDetails` contributes to the token for hiding the details panel, so it is registered
  // beside the dependency on that panel and not in the base.
  register: (di) => registerInjectablesFromModules(di, [focusAfterDetails]),
  dependencies: [itemObjectListFeature, kubeObjectDetailsPanelFeature, kubeObjectMenuFeature],
});
