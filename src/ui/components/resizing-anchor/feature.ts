/*
 * Registers the stylesheet of the resizing anchor with the container under one feature.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { resizingAnchorStylesheet } from "./resizing-anchor.tsx";

export const resizingAnchorFeature = getFeature({
  id: "resizing-anchor",
  register: (di) => di.register(resizingAnchorStylesheet),
});
