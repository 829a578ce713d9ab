/*
 * Collects the overrides that take the place of the file system, the watch events and the
 * extraction of tar files. The last has no working substitute: injecting it succeeds, and only
 * calling it throws.
 */
import {
  getGlobalOverride,
  getGlobalOverrideForFunction,
  getTestUtilRunnableForOverrides,
} from "#core/container/substitutes.ts";
import { extractTarInjectable } from "../contracts.ts";
import { watchEventsInjectable } from "../watch-events.ts";
import { fsInjectable, getOverrideForFs } from "./contracts.ts";

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [
    getGlobalOverride(fsInjectable, getOverrideForFs),
    getGlobalOverrideForFunction(watchEventsInjectable),
    getGlobalOverride(extractTarInjectable, () => () => {
      throw new Error("tried to extract a tar file without override");
    }),
  ],
});
