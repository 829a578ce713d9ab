/*
 * Registers the client's socket, environment and program path, and depends on the features that
 * supply the values they are derived from.
 */
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { environmentVariablesFeature, varsFeature } from "#core/platform/feature.ts";
import { getCliPathInjectable } from "./cli-path.ts";
import { cliEnvironmentInjectable, cliSocketInjectable } from "./cli-socket.ts";

/** Where the command-line client is, and where it finds the application. */
export const ostrelCliAgnosticFeature = getFeature({
  id: "ostrel-cli-agnostic",
  // The environment injects the socket by its token, so the two have to be registered together.
  register: (di) =>
    di.register(cliSocketInjectable, cliEnvironmentInjectable, getCliPathInjectable),
  dependencies: [utilityFeature, varsFeature, environmentVariablesFeature],
});
