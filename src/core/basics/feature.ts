import { getFeature } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { getFactInjectable } from "#core/platform/contracts.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { homeDirectoryInjectionToken } from "./contracts.ts";
import {
  getPredictableIdInjectable,
  getRandomBytesInjectable,
  getRandomIdInjectable,
} from "./ids.ts";
import { withOrphanPromiseForInjectable } from "./orphan-promises.ts";
import { pathInjectables } from "./path-functions.ts";

const homeDirectoryInjectable = getFactInjectable(
  "home-directory",
  (facts) => facts.homeFolder,
  homeDirectoryInjectionToken,
);

/** Paths, ids and work that nobody waits for: what most features need. */
export const utilityFeature = getFeature({
  id: "utility",
  register: (di) =>
    di.register(
      pathInjectables,
      homeDirectoryInjectable,
      getRandomIdInjectable,
      getRandomBytesInjectable,
      getPredictableIdInjectable,
      withOrphanPromiseForInjectable,
    ),
  dependencies: [varsFeature, loggerFeature],
});
