/*
 * Bundles the boundary for contributions, the error page and the telling of failures into one
 * feature, along with the features it depends on.
 */
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { environmentVariablesFeature } from "#core/platform/feature.ts";
import { buttonFeature } from "#ui/components/buttons/feature.ts";
import * as contributionErrorBoundary from "./contribution-error-boundary.tsx";
import * as errorBoundary from "./error-boundary.tsx";
import * as tellOfFailure from "./tell-of-failure.tsx";

/** Keeps a window going when a piece of it fails to render. */
export const errorBoundaryFeature = getFeature({
  id: "error-boundary",
  // The modules are passed as whole namespaces, so the injectables in them are not listed one by
  // one here.
  register: (di) =>
    registerInjectablesFromModules(di, [contributionErrorBoundary, errorBoundary, tellOfFailure]),
  dependencies: [buttonFeature, environmentVariablesFeature, loggerFeature, utilityFeature],
});
