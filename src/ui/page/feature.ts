/*
 * Bundles the features of the user interface's building blocks into one, so that a window can
 * depend on this single feature instead of naming buttons, inputs, tables, menus, dialogs and the
 * others one by one. It holds no behaviour or state of its own: what it brings comes wholly from
 * the list of dependencies. Several modules export more than one feature, such as the four of the
 * controls and the four of the indicators, and each of these is listed separately.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { animateFeature } from "#ui/components/animate/feature.ts";
import { buttonFeature } from "#ui/components/buttons/feature.ts";
import { monacoEditorFeature } from "#ui/components/code-editor/feature.ts";
import {
  radioFeature,
  sliderFeature,
  stepperFeature,
  switchFeature,
} from "#ui/components/controls/feature.ts";
import { useCopyFeature } from "#ui/components/copying/feature.ts";
import { dateTimePickerFeature } from "#ui/components/date-time-picker/feature.ts";
import { drawerFeature } from "#ui/components/drawer/feature.ts";
import { dropDownMenuFeature } from "#ui/components/drop-down-menu/feature.ts";
import { expandableFeature } from "#ui/components/expandable/feature.ts";
import { iconFeature } from "#ui/components/icons/feature.ts";
import {
  badgeFeature,
  lineProgressFeature,
  spinnerFeature,
  statusBrickFeature,
} from "#ui/components/indicators/feature.ts";
import {
  editableListFeature,
  inputFeature,
  pathInputFeature,
} from "#ui/components/inputs/feature.ts";
import {
  presentationalComponentsFeature,
  settingLayoutFeature,
} from "#ui/components/layout/feature.ts";
import { linkFeature } from "#ui/components/links/feature.ts";
import { markdownFeature } from "#ui/components/markdown/feature.ts";
import { menuFeature } from "#ui/components/menus/feature.ts";
import { confirmDialogFeature, modalPrimitivesFeature } from "#ui/components/modals/feature.ts";
import { searchInputToolbarFeature } from "#ui/components/search-bar/feature.ts";
import { selectFeature } from "#ui/components/select/feature.ts";
import {
  keyboardMouseShortcutsFeature,
  reusableKeyboardShortcutsFeature,
} from "#ui/components/shortcuts/feature.ts";
import { tableFeature, tableStateFeature } from "#ui/components/table/feature.ts";
import { tableLegacyFeature } from "#ui/components/table-legacy/feature.ts";
import { toolbarFeature } from "#ui/components/toolbar/feature.ts";
import { tooltipFeature } from "#ui/components/tooltips/feature.ts";
import { treeFeature } from "#ui/components/tree/feature.ts";
import { errorBoundaryFeature } from "#ui/elements/error-boundaries/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";

/** The elements and components that views are made of, in every window. */
export const uiFeatureForPage = getFeature({
  id: "ui-for-page",
  // Empty on purpose: the components are registered by their own features, and this one only names
  // them. Importing a feature above therefore has no effect here until it also stands in
  // `dependencies`. A component that is neither listed there nor brought along by one that is
  // listed is not provided through this feature. After the elements, the list goes by the
  // alphabet, which makes a missing entry easy to spot.
  register: () => {},
  dependencies: [
    elementComponentFeature,
    animateFeature,
    badgeFeature,
    buttonFeature,
    confirmDialogFeature,
    dateTimePickerFeature,
    drawerFeature,
    dropDownMenuFeature,
    editableListFeature,
    errorBoundaryFeature,
    expandableFeature,
    iconFeature,
    inputFeature,
    keyboardMouseShortcutsFeature,
    lineProgressFeature,
    linkFeature,
    markdownFeature,
    menuFeature,
    modalPrimitivesFeature,
    monacoEditorFeature,
    pathInputFeature,
    presentationalComponentsFeature,
    radioFeature,
    reusableKeyboardShortcutsFeature,
    searchInputToolbarFeature,
    selectFeature,
    settingLayoutFeature,
    sliderFeature,
    spinnerFeature,
    statusBrickFeature,
    stepperFeature,
    switchFeature,
    tableFeature,
    tableLegacyFeature,
    tableStateFeature,
    toolbarFeature,
    tooltipFeature,
    treeFeature,
    useCopyFeature,
  ],
});
