import { getFeature } from "#core/container/features/feature.ts";

/** Terminals and logs, in every window. */
export const terminalFeatureForPage = getFeature({
  id: "terminal-for-page",
  register: () => {},
  dependencies: [],
});
