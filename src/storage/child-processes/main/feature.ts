/*
 * Puts together what main needs to run programs, wait for ports and run command lines. Both
 * features register the injectables of whole modules and depend on the shared features, which hold
 * the injectables that are implemented here. Command lines form a feature of their own, so either
 * can be used without the other.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { environmentVariablesMainFeature } from "#core/platform/main/feature.ts";
import { sharedFunctionsMainFeature } from "#core/shared-functions/main/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { cliFeature, execFeature, portsFeature } from "../feature.ts";
import * as commandLines from "./command-lines.ts";
import * as endProgramTree from "./end-program-tree.ts";
import * as execFile from "./exec-file.ts";
import * as fork from "./fork.ts";
import * as getChecksum from "./get-checksum.ts";
import * as ports from "./ports.ts";
import * as programsOfWindows from "./programs-of-windows.ts";
import * as spawn from "./spawn.ts";

/** Runs programs and looks at ports, for windows too. */
export const execMainFeature = getFeature({
  id: "exec-main",
  // Takes what the listed modules export, so a new injectable in one of them needs no line here,
  // while a new module has to be added to the list.
  register: (di) =>
    registerInjectablesFromModules(di, [
      spawn,
      endProgramTree,
      execFile,
      fork,
      getChecksum,
      ports,
      programsOfWindows,
    ]),
  dependencies: [execFeature, portsFeature, fsMainFeature, loggerFeature, timersFeature],
});

/**
 * Brings the environment variables of main along, which the runner of command lines merges into
 * each run.
 */
export const cliFeatureForMain = getFeature({
  id: "cli-for-main",
  register: (di) => registerInjectablesFromModules(di, [commandLines]),
  dependencies: [cliFeature, environmentVariablesMainFeature, sharedFunctionsMainFeature],
});
