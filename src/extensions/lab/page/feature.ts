/*
 * Bundles the lab into two features. One covers fetching the catalog and verifying files, the
 * other adds the preference page and the installing on top of it. The second lists the first as a
 * dependency, so code that needs only verification can take that feature without the page.
 */
import { appPathsFeature } from "#core/application-paths/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { fetchWindowFeature } from "#core/fetch/page/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { environmentVariablesFeature } from "#core/platform/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import { dynamicFeaturesFeature } from "#extensions/runtime/page/feature.ts";
import { fsFeature } from "#storage/file-system/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import { preferencesFeature } from "#workspace/preferences/page/feature.ts";
import * as catalog from "./catalog.tsx";
import * as installing from "./installing.ts";
import * as verifiedExperiments from "./verified-experiments.ts";

/** Knows the experiments of the makers, and verifies what is downloaded of them. */
export const labExperimentFeature = getFeature({
  id: "lab-experiment",
  // Only the module that fetches and verifies belongs here. It shows nothing and installs nothing.
  register: (di) => registerInjectablesFromModules(di, [verifiedExperiments]),
  dependencies: [
    appPathsFeature,
    environmentVariablesFeature,
    fetchWindowFeature,
    fsFeature,
    utilityFeature,
  ],
});

/** Lets users try experiments. */
export const labExperimentCatalogFeature = getFeature({
  id: "lab-experiment-catalog",
  // Both modules inject what `labExperimentFeature` registers: the catalog its lists, the
  // installing module its verification and the lab folder.
  register: (di) => registerInjectablesFromModules(di, [catalog, installing]),
  dependencies: [
    dynamicFeaturesFeature,
    labExperimentFeature,
    loggerFeature,
    persistedStateFeature,
    preferencesFeature,
    tellingTelemetryFeature,
  ],
});
