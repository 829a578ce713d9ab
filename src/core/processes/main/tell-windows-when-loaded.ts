/*
 * Answers a window that asks whether main has loaded, and holds the answer back until it has. The
 * answer carries the environment of main, with which the window updates its own.
 */
import { getInjectable } from "#core/container/injectable.ts";
import { waitUntilApplicationHasLoadedInjectable } from "#core/lifecycle/contracts.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { applicationHasLoadedChannel } from "../contracts.ts";

export const processEnvironmentInjectable = getInjectable({
  id: "process-environment-of-main",
  causesSideEffects: true,
  // This is the live object, so variables set later are seen through it.
  instantiate: () => process.env as Readonly<Record<string, string>>,
});

export const applicationHasLoadedChannelListenerInjectable = getRequestChannelListenerInjectable({
  channel: applicationHasLoadedChannel,
  isAskedAtStart: true,
  getHandler: (di) => {
    const waitUntilLoaded = di.inject(waitUntilApplicationHasLoadedInjectable);
    const environment = di.inject(processEnvironmentInjectable);

    return async () => {
      await waitUntilLoaded();

      // Copied after the wait, so what loading has set is included.
      return { environment: { ...environment } };
    };
  },
});
