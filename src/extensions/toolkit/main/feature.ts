/*
 * Joins the reading of certificates, the package server and its override for tests into one
 * feature. It depends on the shared functions of main because the serving module implements the
 * obstacle function that the contracts declare.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { sharedFunctionsMainFeature } from "#core/shared-functions/main/feature.ts";
import { extensionToolkitFeature } from "../feature.ts";
import * as authorities from "./authorities.ts";
import * as serving from "./serving.ts";
import * as substitutes from "./substitutes.ts";

/** Serves npm the packages that extensions are built with. */
export const extensionToolkitMainFeature = getFeature({
  id: "extension-toolkit-main",
  register: (di) => registerInjectablesFromModules(di, [authorities, serving, substitutes]),
  dependencies: [extensionToolkitFeature, sharedFunctionsMainFeature],
});
