/*
 * Adds the parts that need Node.js to the shared certificates feature: they implement the tokens
 * declared there, and the logger is a dependency because reading reports what the parser could not
 * understand.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { sharedFunctionsMainFeature } from "#core/shared-functions/main/feature.ts";
import { certificatesFeature } from "../feature.ts";
import * as readCertificates from "./read-certificates.ts";
import * as systemAuthorities from "./system-authorities.ts";

/** Reads certificates and the system's authorities, also for windows. */
export const certificatesMainFeature = getFeature({
  id: "certificates-main",
  register: (di) => registerInjectablesFromModules(di, [readCertificates, systemAuthorities]),
  dependencies: [certificatesFeature, sharedFunctionsMainFeature, loggerFeature],
});
