/*
 * Works out the path of the command-line client, from the platform and processor architecture,
 * below the application's resources folder.
 */
import { joinPathsInjectionToken } from "#core/basics/contracts.ts";
import { provide } from "#core/container/injectable.ts";
import {
  ostrelResourcesDirInjectable,
  platformInjectionToken,
  processArchInjectable,
} from "#core/platform/contracts.ts";
import { getCliPathInjectionToken } from "./contracts.ts";
import { getCliProgram } from "./places.ts";

export const getCliPathInjectable = provide(getCliPathInjectionToken, (di) => {
  const program = getCliProgram(
    di.inject(platformInjectionToken),
    di.inject(processArchInjectable),
  );
  const path = di.inject(joinPathsInjectionToken)(di.inject(ostrelResourcesDirInjectable), program);

  // The path is joined once, beforehand; the function is async only because its contract promises
  // a promise.
  return async () => path;
});
