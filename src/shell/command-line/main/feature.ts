/*
 * Bundles what the main process needs to answer the command-line client, together with the
 * features it builds on.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { ostrelCliAgnosticFeature } from "../feature.ts";
import * as commands from "./commands.ts";
import * as runCommand from "./run-command.ts";
import * as serving from "./serving.ts";
import * as substitutes from "./substitutes.ts";
import * as telemetryRoute from "./telemetry-route.ts";

/** Runs the commands of the command-line client. */
export const ostrelCliMainFeature = getFeature({
  id: "ostrel-cli-main",
  // Takes whole modules, so an injectable has to be exported to be reached. `help.ts` and
  // `socket-server.ts` are not listed, as they export plain functions that others import.
  register: (di) =>
    registerInjectablesFromModules(di, [
      commands,
      runCommand,
      serving,
      substitutes,
      telemetryRoute,
    ]),
  dependencies: [applicationFeature, loggerFeature, ostrelCliAgnosticFeature],
});
