/*
 * Offers tests a global override for the injectable that spawns pseudo-terminals.
 */
import {
  getGlobalOverrideForFunction,
  getTestUtilRunnableForOverrides,
} from "#core/container/substitutes.ts";
import { spawnPtyInjectable } from "./spawn-pty.ts";

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [getGlobalOverrideForFunction(spawnPtyInjectable)],
});
