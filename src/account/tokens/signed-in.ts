/*
 * Runs the registered callbacks once somebody is signed in, at load when that is so already, and
 * again after a later sign-in or change of user.
 */
import { reaction } from "mobx";
import {
  onAuthenticatedInjectionToken,
  ostrelIdIsAuthenticatedInjectionToken,
  ostrelIdUserIdInjectionToken,
} from "#core/account/contracts.ts";
import { afterApplicationIsLoadedInjectionToken } from "#core/application/contracts.ts";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";

export const runOnAuthenticatedCallbacksInjectable = make(
  "run-on-authenticated-callbacks",
  (di) => {
    // A callback may itself come as a promise, so it is awaited before the call. Each runs on its
    // own, so a slow one doesn't hold up the rest.
    const run = di.inject(withOrphanPromiseForInjectionToken)("on-authenticated")(
      async (callback: MaybePromise<() => unknown>) => (await callback)(),
    );

    return () => di.injectMany(onAuthenticatedInjectionToken).forEach(run);
  },
);

export const setupRunningOfCallbacksInjectable = getInjectable({
  id: "setup-running-of-on-authenticated-callbacks",
  injectionToken: afterApplicationIsLoadedInjectionToken,
  instantiate: (di) => ({
    run: () => {
      const isAuthenticated = di.inject(ostrelIdIsAuthenticatedInjectionToken);
      const userId = di.inject(ostrelIdUserIdInjectionToken);
      const runCallbacks = di.inject(runOnAuthenticatedCallbacksInjectable);

      // Being signed in without a known id gives true, so the callbacks run then, and once more
      // when the id arrives. Signing out gives false and runs nothing.
      reaction(
        // Another user may sign in without the one before having signed out.
        () => isAuthenticated.get() && (userId.get() ?? true),
        (user) => user && runCallbacks(),
        { fireImmediately: true },
      );
    },
  }),
});
