import { getFeature } from "#core/container/features/feature.ts";

/** Terminals and logs, in the main process. */
export const terminalFeatureForMain = getFeature({
  id: "terminal-for-main",
  register: () => {},
  dependencies: [],
});
