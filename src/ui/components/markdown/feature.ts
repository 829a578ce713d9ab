/*
 * Registers the stylesheet for rendered Markdown and brings in the link component that it draws
 * with.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { linkFeature } from "#ui/components/links/feature.ts";
import { markdownStylesheet } from "./markdown.tsx";

export const markdownFeature = getFeature({
  id: "markdown",
  register: (di) => di.register(markdownStylesheet),
  dependencies: [linkFeature],
});
