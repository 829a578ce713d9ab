import { getFeature } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { persistedStateFeature } from "../feature.ts";

export const migrationsFeature = getFeature({
  id: "migrations",
  register: () => {},
  dependencies: [persistedStateFeature, loggerFeature],
});
