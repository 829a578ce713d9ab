import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { environmentVariablesFeature, varsFeature } from "#core/platform/feature.ts";
import { fsFeature } from "#storage/file-system/feature.ts";
import * as commandLines from "./command-lines.ts";
import {
  cliExecuteInjectable,
  execFileInjectable,
  forkInjectable,
  getChecksumInjectable,
  spawnInjectable,
  waitUntilPortIsFreeInjectable,
  waitUntilPortIsUsedInjectable,
} from "./contracts.ts";
import { getPortFromStreamInjectable } from "./port-from-output.ts";
import * as programEvents from "./program-events.ts";
import * as secure from "./secure.ts";

// Each process has features of its own here, which do the work or ask for it.

/** Starts programs. */
export const execFeature = getFeature({
  id: "exec-feature",
  register: (di) => {
    di.register(spawnInjectable, execFileInjectable, forkInjectable, getChecksumInjectable);
    registerInjectablesFromModules(di, [secure, programEvents]);
  },
  dependencies: [fsFeature, environmentVariablesFeature],
});

/** Finds ports, and waits for them. */
export const portsFeature = getFeature({
  id: "ports",
  register: (di) =>
    di.register(
      getPortFromStreamInjectable,
      waitUntilPortIsUsedInjectable,
      waitUntilPortIsFreeInjectable,
    ),
});

/** Runs command lines, and kubectl for a cluster. */
export const cliFeature = getFeature({
  id: "cli",
  register: (di) => {
    di.register(cliExecuteInjectable);
    registerInjectablesFromModules(di, [commandLines]);
  },
  dependencies: [varsFeature],
});
