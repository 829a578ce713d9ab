import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { fetchMainFeature } from "#core/fetch/main/feature.ts";
import { registryFeature } from "../feature.ts";
import * as registries from "./registries.ts";

/** Asks the registries of images what windows want to know. */
export const registryMainFeature = getFeature({
  id: "registry-main",
  register: (di) => registerInjectablesFromModules(di, [registries]),
  dependencies: [registryFeature, fetchMainFeature],
});
