/*
 * Makes the reloading of all windows available as a shared function.
 */
import { getSharedFunction } from "#core/shared-functions/contracts.ts";
import { reloadAllWindowsInjectionToken } from "./contracts.ts";

export const reloadAllWindowsInjectable = getSharedFunction(
  "reload-all-windows",
  reloadAllWindowsInjectionToken,
);
