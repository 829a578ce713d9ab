import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { withAutoDisposeFeature } from "#core/graceful-close/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import * as contracts from "./contracts.ts";
import * as jsonAndYaml from "./json-and-yaml.ts";
import * as watch from "./watch.ts";
import * as watchEvents from "./watch-events.ts";

/** Files and folders. Each process has a feature of its own here, which does the work or asks for it. */
export const fsFeature = getFeature({
  id: "fs-feature",
  register: (di) =>
    registerInjectablesFromModules(di, [contracts, jsonAndYaml, watch, watchEvents]),
  dependencies: [applicationFeature, utilityFeature, withAutoDisposeFeature],
});
