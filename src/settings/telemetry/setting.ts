/*
 * Loads the user's decision about telemetry once and offers it in three forms: as a promise, as an
 * observable value and as whether it is known yet. All three rest on the same load, so they can't
 * disagree about its outcome. Changing the decision goes directly to the switch.
 */
import { computed, type IComputedValue, observable, runInAction } from "mobx";
import { make, provide } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import {
  isTelemetryEnabledInjectionToken,
  isTelemetryEnabledReactiveInjectionToken,
  setTelemetryEnabledInjectionToken,
  telemetrySettingIsKnownInjectionToken,
} from "#core/telemetry/contracts.ts";
import { getSwitchOfFormerExtension } from "#storage/extension-store/contracts.ts";

export const telemetrySwitch = getSwitchOfFormerExtension("telemetry");

export const loadIsTelemetryEnabledInjectable = make("load-is-telemetry-enabled", (di) => {
  // Holds the switch's own computed, not a copied boolean, so later changes show through without
  // another load. With `deep: false` MobX keeps it by reference.
  const loaded = observable.box<IComputedValue<boolean>>(undefined, { deep: false });

  const load = async () => {
    const isEnabled = await di.inject(telemetrySwitch.isEnabled);
    runInAction(() => loaded.set(isEnabled));
  };

  // The `catch` below only logs. `whenLoaded` itself stays rejected after a failure, so whoever
  // awaits it gets the error, while `isKnown` and `isEnabled` stay false.
  const whenLoaded = load();
  whenLoaded.catch((error) =>
    di.inject(logErrorInjectionToken)("Failed to load whether telemetry is enabled", error),
  );

  // Until the load is done `isEnabled` gives false, the same as a refusal. `isKnown` tells the two
  // apart.
  return {
    whenLoaded,
    isKnown: computed(() => loaded.get() !== undefined),
    isEnabled: computed(() => loaded.get()?.get() ?? false),
  };
});

export const isTelemetryEnabledInjectable = provide(isTelemetryEnabledInjectionToken, (di) => {
  const { whenLoaded, isEnabled } = di.inject(loadIsTelemetryEnabledInjectable);

  // Waits for the load first, so the false that stands for "not loaded yet" is never returned as
  // the user's answer.
  return async () => {
    await whenLoaded;

    return isEnabled.get();
  };
});

export const isTelemetryEnabledReactiveInjectable = provide(
  isTelemetryEnabledReactiveInjectionToken,
  (di) => di.inject(loadIsTelemetryEnabledInjectable).isEnabled,
);

export const telemetrySettingIsKnownInjectable = provide(
  telemetrySettingIsKnownInjectionToken,
  (di) => di.inject(loadIsTelemetryEnabledInjectable).isKnown,
);

export const setTelemetryEnabledInjectable = provide(setTelemetryEnabledInjectionToken, (di) =>
  di.inject(telemetrySwitch.setEnabled),
);
