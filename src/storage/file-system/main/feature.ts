/*
 * Gathers the implementations of the file functions into one feature for the container. The
 * operations come as a finished list, the others as whole modules whose injectables are picked out
 * on registration. A new module has to be imported and added to that list by hand, or its
 * functions stay without an implementation here.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { sharedFunctionsMainFeature } from "#core/shared-functions/main/feature.ts";
import { fsFeature } from "../feature.ts";
import * as checkPaths from "./check-paths.ts";
import * as contracts from "./contracts.ts";
import * as copy from "./copy.ts";
import * as extractTar from "./extract-tar.ts";
import * as move from "./move.ts";
import { operations } from "./operations.ts";
import * as substitutes from "./substitutes.ts";
import * as validateDirectory from "./validate-directory.ts";
import * as watchEvents from "./watch-events.ts";
import * as writeFiles from "./write-files.ts";

/** Does the work of the file functions, for windows too. */
export const fsMainFeature = getFeature({
  id: "fs-main",
  register: (di) => {
    di.register(...operations);
    registerInjectablesFromModules(di, [
      contracts,
      writeFiles,
      checkPaths,
      copy,
      move,
      validateDirectory,
      extractTar,
      watchEvents,
      substitutes,
    ]);
  },
  dependencies: [fsFeature, sharedFunctionsMainFeature],
});
