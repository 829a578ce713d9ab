import { getFeature } from "#core/container/features/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { knownSharedClustersInjectable } from "./contracts.ts";

export const knownSharedClustersFeature = getFeature({
  id: "known-shared-clusters",
  register: (di) => di.register(knownSharedClustersInjectable),
  dependencies: [persistedStateFeature],
});
