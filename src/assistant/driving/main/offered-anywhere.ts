import { observe } from "mobx";
import { aiToolDrivingOfferedAnywhereChannel } from "#core/ai-tool-driving/contracts.ts";
import { anytimeAfterApplicationIsLoadedInjectionToken } from "#core/application/contracts.ts";
import { followComputedChannelInjectionToken } from "#core/computed-channels/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { waitUntilDefined } from "#core/utilities/reactive/wait-until-defined.ts";
import { noop } from "#core/utilities/values/defined.ts";

/** How long the application window may take to say it, in milliseconds. */
const windowSaysWithinMs = 5000;

export const offeredAnywhereAsToldByTheWindowInjectable = make(
  "ai-tool-driving-offered-anywhere-as-told-by-the-window",
  (di) =>
    di.inject(followComputedChannelInjectionToken)({
      channel: aiToolDrivingOfferedAnywhereChannel,
      pendingValue: undefined,
    })(),
);

/** Keeps following what the window tells, since what nobody follows is forgotten. */
export const keepOfferedAnywhereFollowedInjectable = getInjectable({
  id: "keep-ai-tool-driving-offered-anywhere-followed",
  injectionToken: anytimeAfterApplicationIsLoadedInjectionToken,
  instantiate: (di) => ({
    run: () => {
      observe(di.inject(offeredAnywhereAsToldByTheWindowInjectable), noop);
    },
  }),
});

/** Whether the user lets any AI tool drive now. */
export const aiToolDrivingOfferedAnywhereInjectable = make(
  "ai-tool-driving-offered-anywhere",
  (di) => async (): Promise<boolean> => {
    const told = di.inject(offeredAnywhereAsToldByTheWindowInjectable);
    const isOffered = await waitUntilDefined(told, {
      signal: AbortSignal.timeout(windowSaysWithinMs),
    });

    return isOffered.isOk && isOffered.value;
  },
);
