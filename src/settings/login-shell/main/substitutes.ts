import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { result } from "#core/utilities/results/result.ts";
import {
  computeShellEnvironmentInjectable,
  waitForShellEnvironmentInjectionToken,
} from "../contracts.ts";
import { accountShellInjectable, ownEnvironmentInjectable } from "./sync.ts";

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [
    getGlobalOverride(computeShellEnvironmentInjectable, () => async () => result.ok(undefined)),
    getGlobalOverride(waitForShellEnvironmentInjectionToken, () => async () => {}),
    getGlobalOverride(ownEnvironmentInjectable, () => ({})),
    getGlobalOverride(accountShellInjectable, () => () => "/bin/sh"),
  ],
});
