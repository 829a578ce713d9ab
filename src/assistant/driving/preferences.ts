import { computed, observable, runInAction } from "mobx";
import {
  aiToolDrivingEnabledByDefaultInjectionToken,
  aiToolDrivingGuidesShownInjectionToken,
  setAiToolDrivingEnabledByDefaultInjectionToken,
  setAiToolDrivingGuidesShownInjectionToken,
} from "#core/ai-tool-driving/contracts.ts";
import { make, provide } from "#core/container/injectable.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { isBoolean } from "#core/utilities/values/guards.ts";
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

    return computed(() => persisted.reactive.current()?.get() ?? false);
  },
);

export const setAiToolDrivingEnabledByDefaultInjectable = provide(
  setAiToolDrivingEnabledByDefaultInjectionToken,
  (di) => async (value, origin) => {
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
