import { getFeature } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { iconFeature } from "#ui/components/icons/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { checkboxStylesheet } from "./checkbox.tsx";
import { inputStylesheet } from "./stylesheet.ts";

export const inputFeature = getFeature({
  id: "input",
  register: (di) => di.register(checkboxStylesheet, inputStylesheet),
  dependencies: [elementComponentFeature, iconFeature, loggerFeature],
});
