/*
 * Puts a function that does nothing in place of applying a theme, for tests with the global
 * overrides.
 */
import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { noop } from "#core/utilities/values/defined.ts";
import { applyOstrelThemeInjectable } from "./apply-theme.ts";

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [getGlobalOverride(applyOstrelThemeInjectable, () => noop)],
});
