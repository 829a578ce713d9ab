import { getFeature } from "#core/container/features/feature.ts";
import { buttonFeature } from "#ui/components/buttons/feature.ts";
import { dropDownMenuFeature } from "#ui/components/drop-down-menu/feature.ts";
import { iconFeature } from "#ui/components/icons/feature.ts";
import { badgeFeature, spinnerFeature } from "#ui/components/indicators/feature.ts";
import { inputFeature } from "#ui/components/inputs/feature.ts";
import { confirmDialogFeature, modalPrimitivesFeature } from "#ui/components/modals/feature.ts";
import { selectFeature } from "#ui/components/select/feature.ts";
import { keyboardMouseShortcutsFeature } from "#ui/components/shortcuts/feature.ts";
import { tableFeature, tableStateFeature } from "#ui/components/table/feature.ts";
import { treeFeature } from "#ui/components/tree/feature.ts";
import { errorBoundaryFeature } from "#ui/elements/error-boundaries/feature.ts";

/** What views are made of, in every window. */
export const uiFeatureForPage = getFeature({
  id: "ui-for-page",
  register: () => {},
  dependencies: [
    keyboardMouseShortcutsFeature,
    badgeFeature,
    buttonFeature,
    confirmDialogFeature,
    dropDownMenuFeature,
    errorBoundaryFeature,
    iconFeature,
    inputFeature,
    modalPrimitivesFeature,
    selectFeature,
    spinnerFeature,
    tableFeature,
    tableStateFeature,
    treeFeature,
  ],
});
