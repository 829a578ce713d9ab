/*
 * Gives tests a fixed machine id in place of the computation, which would ask the operating
 * system.
 */
import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { computeMachineIdInjectable } from "./compute-machine-id.ts";

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [
    getGlobalOverride(computeMachineIdInjectable, () => async () => "some-machine-id"),
  ],
});
