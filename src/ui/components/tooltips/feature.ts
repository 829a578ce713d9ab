/*
 * Registers the stylesheet of the tooltip table in the container and names the element feature as
 * its dependency.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { tooltipTableStylesheet } from "./tooltip-table.tsx";

export const tooltipFeature = getFeature({
  id: "tooltip-feature",
  register: (di) => di.register(tooltipTableStylesheet),
  dependencies: [elementComponentFeature],
});
