/*
 * Registers the stylesheet of CutText in the container and names the element feature as its
 * dependency.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { cutTextStylesheet } from "./cut-text.tsx";

export const cutTextFeature = getFeature({
  id: "cut-text",
  register: (di) => di.register(cutTextStylesheet),
  dependencies: [elementComponentFeature],
});
