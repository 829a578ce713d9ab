/*
 * Registers the stylesheet that sets the width of the toolbar's multi-select, and names as
 * dependencies the features whose components the toolbar's controls wrap.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { dateTimePickerFeature } from "#ui/components/date-time-picker/feature.ts";
import { selectFeature } from "#ui/components/select/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { toolbarMultiSelectStylesheet } from "./toolbar-selects.tsx";

export const toolbarFeature = getFeature({
  id: "toolbar-feature",
  register: (di) => di.register(toolbarMultiSelectStylesheet),
  dependencies: [dateTimePickerFeature, elementComponentFeature, selectFeature],
});
