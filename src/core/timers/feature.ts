import { getFeature } from "#core/container/features/feature.ts";
import { withAutoDisposeFeature } from "#core/graceful-close/feature.ts";

export const timersFeature = getFeature({
  id: "timers",
  register: () => {},
  dependencies: [withAutoDisposeFeature],
});

export const computedIntervalFeature = getFeature({
  id: "computed-interval",
  register: () => {},
  dependencies: [timersFeature],
});
