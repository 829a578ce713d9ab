/*
 * Keeps the user's settings for driving in persisted state and offers them to the rest of the
 * program. Readers get computed values that fall back to a default as long as no state is there.
 * Setters await the state first and then change it in an action, so they write to the same box
 * that the readers observe.
 */
import { computed, observable, runInAction } from "mobx";
import {
  aiToolDrivingAllowanceInjectionToken,
  aiToolDrivingEnabledByDefaultInjectionToken,
  aiToolDrivingGuidesShownInjectionToken,
  setAiToolDrivingEnabledByDefaultInjectionToken,
  setAiToolDrivingGuidesShownInjectionToken,
} from "#core/ai-tool-driving/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { isBoolean, isNumber } from "#core/utilities/values/guards.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";

export const drivingByDefaultInjectable = make("ai-tool-driving-by-default", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["ai-tool-driving", "enabled-by-default"],
    observable.box(false, { deep: false }),
    isBoolean,
  ),
);

export const aiToolDrivingEnabledByDefaultInjectable = provide(
  aiToolDrivingEnabledByDefaultInjectionToken,
  (di) => {
    const persisted = di.inject(drivingByDefaultInjectable);

    // The fallback equals the initial value of the box, so driving counts as off until the
    // persisted state is there.
    return computed(() => persisted.reactive.current()?.get() ?? false);
  },
);

export const setAiToolDrivingEnabledByDefaultInjectable = provide(
  setAiToolDrivingEnabledByDefaultInjectionToken,
  (di) => async (value, origin) => {
    // The state has to be there before it can be set. If this promise rejects, nothing is changed
    // and no telemetry is told.
    const state = await di.inject(drivingByDefaultInjectable).promise();
    runInAction(() => state.set(value));
    di.inject(tellTelemetryInjectionToken)({
      name: "orvex",
      action: "set-ai-tool-driving",
      userInteraction: true,
      params: { enabled: value, uiOrigin: origin },
    });
  },
);

export const drivingGuidesInjectable = make("ai-tool-driving-guides", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["ai-tool-driving", "guides-shown"],
    observable.box(true, { deep: false }),
    isBoolean,
  ),
);

export const aiToolDrivingGuidesShownInjectable = provide(
  aiToolDrivingGuidesShownInjectionToken,
  (di) => {
    const persisted = di.inject(drivingGuidesInjectable);

    // Falls back to true like the box itself. With false here, the guides would count as hidden
    // until the state is there.
    return computed(() => persisted.reactive.current()?.get() ?? true);
  },
);

export const setAiToolDrivingGuidesShownInjectable = provide(
  setAiToolDrivingGuidesShownInjectionToken,
  (di) => async (value) => {
    const state = await di.inject(drivingGuidesInjectable).promise();
    runInAction(() => state.set(value));
  },
);

/** How many times faster than at first the user wants the guides. */
export const drivingPaceInjectable = make("ai-tool-driving-pace", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["ai-tool-driving", "pace"],
    observable.box(1, { deep: false }),
    isNumber,
  ),
);

/** The user's settings for single conversations, by the ids of their terminal sessions. */
export const switchesOfConversationsInjectable = make("ai-tool-driving-of-conversations", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["ai-tool-driving", "conversations"],
    observable.map<string, boolean>({}, { deep: false }),
    isBoolean,
    // Else what the user has switched off for one would be as for all.
    async () => {
      // Turns the general switch off and leaves the map of conversations as it is. It awaits the
      // other state, so a failure there makes this callback fail too.
      const byDefault = await di.inject(drivingByDefaultInjectable).promise();
      runInAction(() => byDefault.set(false));
    },
  ),
);

/**
 * The allowance is constant here and depends on none of the settings above.
 */
export const aiToolDrivingAllowanceInjectable = provide(aiToolDrivingAllowanceInjectionToken, () =>
  computed(() => ({ allowed: true })),
);
