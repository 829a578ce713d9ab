/*
 * Registers both stylesheets of the date picker and brings in the features for the elements and
 * icons that it is built from.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { iconFeature } from "#ui/components/icons/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { calendarStylesheet, dateTimePickerStylesheet } from "./stylesheet.ts";

export const dateTimePickerFeature = getFeature({
  id: "date-time-picker",
  register: (di) => di.register(calendarStylesheet, dateTimePickerStylesheet),
  dependencies: [elementComponentFeature, iconFeature],
});
