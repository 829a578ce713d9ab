/*
 * Opens the way for runnables that may come at any time, once the application has loaded. It runs
 * in the phase after loading and starts one listener for each of two tokens, which have the same
 * name in their own modules.
 */
import {
  afterApplicationIsLoadedInjectionToken,
  anytimeAfterApplicationIsLoadedInjectionToken,
} from "#core/application/contracts.ts";
import { anytimeAfterApplicationIsLoadedInjectionToken as anytimeForExtensionsInjectionToken } from "#core/application/instants/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getRunnableImmediateListenerInjectionToken } from "#core/run-many/contracts.ts";

export const startListeningForAnytimeAfterApplicationIsLoadedInjectable = getInjectable({
  id: "start-listening-for-anytime-after-application-is-loaded",
  injectionToken: afterApplicationIsLoadedInjectionToken,
  instantiate: (di) => {
    const getListener = di.inject(getRunnableImmediateListenerInjectionToken);
    const forExtensions = getListener(anytimeForExtensionsInjectionToken);
    const forApplication = getListener(anytimeAfterApplicationIsLoadedInjectionToken);

    return {
      // Nothing is returned, so the phase does not wait for what the listeners run. Those for
      // extensions are started first.
      run: () => {
        forExtensions.start();
        forApplication.start();
      },
    };
  },
});
