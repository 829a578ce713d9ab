import { getFeature } from "#core/container/features/feature.ts";
import { selectFeature } from "#ui/components/select/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { toolbarMultiSelectStylesheet } from "./toolbar-selects.tsx";

export const toolbarFeature = getFeature({
  id: "toolbar-feature",
  register: (di) => di.register(toolbarMultiSelectStylesheet),
  dependencies: [elementComponentFeature, selectFeature],
});
