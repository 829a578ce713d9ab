import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import * as contracts from "./contracts.ts";
import * as errorLogging from "./error-logging.ts";
import * as logger from "./logger.ts";

/** Log functions for both processes. What they write goes where `main/` and `page/` take it. */
export const loggerFeature = getFeature({
  id: "logger",
  register: (di) => registerInjectablesFromModules(di, [contracts, logger, errorLogging]),
});
