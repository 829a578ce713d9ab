/*
 * Runs a change to a space, turns a failure into a notification and false, and has the space read
 * anew either way.
 */
import { provide } from "#core/container/injectable.ts";
import { showCheckedErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { changeSpaceInjectionToken, followedSpaceInjectionToken } from "../contracts.ts";

export const changeSpaceInjectable = provide(changeSpaceInjectionToken, (di) => {
  const showError = di.inject(showCheckedErrorNotificationInjectionToken);

  return async (spaceName, failure, change) => {
    try {
      await change();

      return true;
    } catch (error) {
      showError?.(error, failure);

      return false;
    } finally {
      // A change that threw may still have altered something. The refresh isn't awaited, so the
      // caller can go on before the new state is in.
      di.inject(followedSpaceInjectionToken, spaceName).refresh();
    }
  };
});
