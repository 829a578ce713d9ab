/*
 * Reloads the page through the browser's `location`, marked as a side effect for the container.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { reloadWindowInjectionToken } from "./contracts.ts";

export const reloadWindowInjectable = getInjectable({
  id: "reload-window",
  injectionToken: reloadWindowInjectionToken,
  causesSideEffects: true,
  instantiate: () => () => location.reload(),
});
