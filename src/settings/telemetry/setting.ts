import { action, computed, type IComputedValue, observable, runInAction } from "mobx";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import {
  isTelemetryEnabledInjectionToken,
  isTelemetryEnabledReactiveInjectionToken,
  setTelemetryEnabledInjectionToken,
  telemetrySettingIsKnownInjectionToken,
} from "#core/telemetry/contracts.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { getStoreMigrationInjectionToken } from "#storage/extension-store/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import {
  type Migration,
  migrateInjectionToken,
} from "#storage/persisted-state/migrations/contracts.ts";

type TelemetrySettings = { readonly enabled?: unknown };

const defaultTelemetrySettings: TelemetrySettings = { enabled: true };

export const telemetryPersistedValueInjectable = make("telemetry-settings-persisted-state", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["telemetry-feature", "telemetry-settings"],
    observable.box(defaultTelemetrySettings, { deep: false }),
  ),
);

export const migrateLegacyTelemetryExtensionSettingsInjectionToken = getInjectionToken2<
  () => Migration
>({ id: "migrate-legacy-telemetry-extension-settings", cardinality: "zero-or-many" })();

/** Takes over what the user had decided when telemetry was an extension. */
export const migrateLegacyTelemetryExtensionSettingsInjectable = getInjectable({
  id: "migrate-legacy-telemetry-extension-settings",
  injectionToken: migrateLegacyTelemetryExtensionSettingsInjectionToken,
  instantiate: (di) => {
    const store = async (settings: TelemetrySettings) => {
      const current = await di.inject(telemetryPersistedValueInjectable).promise();
      runInAction(() => current.set(settings));
    };

    return di.inject(getStoreMigrationInjectionToken)({
      orderNumber: 0,
      extensionName: "telemetry-ostrel-extension",
      configName: "preferences-store",
      onSuccess: (content) =>
        store({ enabled: isObject(content) && "enabled" in content && content.enabled }),
      onError: () => store(defaultTelemetrySettings),
    });
  },
});

export const loadIsTelemetryEnabledInjectable = make("load-is-telemetry-enabled", (di) => {
  const loaded = observable.box<IComputedValue<boolean>>(undefined, { deep: false });

  const load = async () => {
    const settings = await di.inject(telemetryPersistedValueInjectable).promise();
    const migrate = await di.inject(
      migrateInjectionToken,
      migrateLegacyTelemetryExtensionSettingsInjectionToken,
    );
    await migrate();

    runInAction(() => loaded.set(computed(() => Boolean(settings.get().enabled))));
  };

  const whenLoaded = load();
  whenLoaded.catch((error) =>
    di.inject(logErrorInjectionToken)("Failed to load whether telemetry is enabled", error),
  );

  return {
    whenLoaded,
    isKnown: computed(() => loaded.get() !== undefined),
    isEnabled: computed(() => loaded.get()?.get() ?? false),
  };
});

export const isTelemetryEnabledInjectable = provide(isTelemetryEnabledInjectionToken, (di) => {
  const { whenLoaded, isEnabled } = di.inject(loadIsTelemetryEnabledInjectable);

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

export const setTelemetryEnabledInjectable = provide(
  setTelemetryEnabledInjectionToken,
  async (di) => {
    const settings = await di.inject(telemetryPersistedValueInjectable).promise();

    return action((enabled: boolean) => settings.set({ enabled }));
  },
);
