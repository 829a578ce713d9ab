/*
 * Registers the tree's stylesheet in the container, with no other feature needed.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { treeStylesheet } from "./tree.tsx";

export const treeFeature = getFeature({
  id: "tree",
  register: (di) => di.register(treeStylesheet),
  dependencies: [],
});
