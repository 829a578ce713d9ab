/*
 * Registers the page's side of running programs: a window gets its own spawn, execFile and runner
 * of command lines, which pass the work on to main. The waiting for ports has no implementation of
 * its own here and relies on the shared functions.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { sharedFunctionsWindowFeature } from "#core/shared-functions/page/feature.ts";
import { cliFeature, execFeature, portsFeature } from "../feature.ts";
import { cliExecuteImplementation, execFileImplementation } from "./run-to-end.ts";
import { spawnImplementation } from "./spawn.ts";

/** Lets a window run programs and look at ports in main. */
export const execWindowFeature = getFeature({
  id: "exec-window",
  register: (di) => di.register(spawnImplementation, execFileImplementation),
  dependencies: [execFeature, portsFeature, sharedFunctionsWindowFeature],
});

/**
 * Separate from the feature above, so a window can have command lines without the rest.
 */
export const cliFeatureForRenderer = getFeature({
  id: "cli-for-renderer",
  register: (di) => di.register(cliExecuteImplementation),
  dependencies: [cliFeature, sharedFunctionsWindowFeature],
});
