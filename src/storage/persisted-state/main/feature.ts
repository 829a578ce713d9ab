/*
 * Puts together main's side of persisted state: answering the processes, holding the values, and
 * reading, sealing and writing them. It depends on the private feature that other processes use,
 * too, so code in main follows persisted values through the same handles. The remaining
 * dependencies bring paths, files, secrets, timers and the report of file problems that these
 * modules draw on.
 */
import { appPathsFeature } from "#core/application-paths/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { withAutoDisposeFeature } from "#core/graceful-close/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { fileProblemsMainFeature } from "#storage/file-problems/main/feature.ts";
import { fsMainFeature } from "#storage/file-system/main/feature.ts";
import { secretsMainFeature } from "#storage/secrets/main/feature.ts";
import { persistedStatePrivateFeature } from "../feature.ts";
import * as answerProcesses from "./answer-processes.ts";
import * as globalState from "./global-state.ts";
import * as locks from "./locks.ts";
import * as sealedValues from "./sealed-values.ts";
import * as storedValues from "./stored-values.ts";
import * as substitutes from "./substitutes.ts";
import * as writeValues from "./write-values.ts";

/** Holds the persisted values for all processes, and keeps them in files. */
export const persistedStateForMainFeature = getFeature({
  id: "persisted-state-for-main",
  // Injectables are registered module by module, so a new file of them has no effect until it is
  // listed here.
  register: (di) =>
    registerInjectablesFromModules(di, [
      answerProcesses,
      globalState,
      locks,
      sealedValues,
      storedValues,
      substitutes,
      writeValues,
    ]),
  dependencies: [
    persistedStatePrivateFeature,
    appPathsFeature,
    fileProblemsMainFeature,
    fsMainFeature,
    secretsMainFeature,
    timersFeature,
    utilityFeature,
    withAutoDisposeFeature,
  ],
});
