/*
 * Registers the browser link with the container, along with the element components it is built
 * from.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { BrowserLink } from "./links.tsx";

export const linkFeature = getFeature({
  id: "link-feature",
  register: (di) => di.register(BrowserLink),
  dependencies: [elementComponentFeature],
});
