import { action, computed, observable, runInAction } from "mobx";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import {
  type Migration,
  migrateInjectionToken,
} from "#storage/persisted-state/migrations/contracts.ts";

/** Where older versions have a setting of an extension of theirs, and what becomes of it. */
type StoreMigration = {
  readonly orderNumber: number;
  readonly extensionName: string;
  readonly configName: string;
  /** Given the store's content. It holds whatever was written to it. */
  readonly onSuccess: (content: unknown) => MaybePromise<void>;
  /** For a store that isn't there or can't be read. */
  readonly onError: (message: string) => MaybePromise<void>;
};

/** Makes the migration of a setting that older versions kept in the store of a built-in extension. */
export const getStoreMigrationInjectionToken = getServiceInjectionToken<
  (declaration: StoreMigration) => Migration
>("get-extension-store-migration");

type SwitchSettings = { readonly enabled?: unknown };

/**
 * A switch for what the user allows or forbids, and did so before when it was an extension. It is allowed until
 * he decides.
 *
 *     const surveys = getSwitchOfFormerExtension("survey");
 *     const areAllowed = await di.inject(surveys.isEnabled);
 */
export const getSwitchOfFormerExtension = (name: string) => {
  const defaultSettings: SwitchSettings = { enabled: true };
  const migrationToken = getInjectionToken2<() => Migration>({
    id: `migrate-legacy-${name}-extension-settings`,
    cardinality: "zero-or-many",
  })();

  const persistedValue = make(`${name}-settings-persisted-state`, (di) =>
    di.inject(getPersistedInjectionToken)(
      [`${name}-feature`, `${name}-settings`],
      observable.box(defaultSettings, { deep: false }),
      isObject,
      // What the user has forbidden stays so.
      (settings) => runInAction(() => settings.set({ enabled: false })),
    ),
  );

  const migration = getInjectable({
    id: migrationToken.id,
    injectionToken: migrationToken,
    instantiate: (di) => {
      const store = async (settings: SwitchSettings) => {
        const current = await di.inject(persistedValue).promise();
        runInAction(() => current.set(settings));
      };

      return di.inject(getStoreMigrationInjectionToken)({
        orderNumber: 0,
        extensionName: `${name}-ostrel-extension`,
        configName: "preferences-store",
        onSuccess: (content) =>
          store({ enabled: isObject(content) && "enabled" in content && content.enabled }),
        onError: () => store(defaultSettings),
      });
    },
  });

  return getInjectableBunch({
    persistedValue,
    migration,
    /** There once what was decided before has been taken over. */
    isEnabled: make(`${name}-switch-is-on`, async (di) => {
      const settings = await di.inject(persistedValue).promise();
      const migrate = await di.inject(migrateInjectionToken, migrationToken);
      await migrate();

      return computed(() => Boolean(settings.get().enabled));
    }),
    setEnabled: make(`set-${name}-switch`, async (di) => {
      const settings = await di.inject(persistedValue).promise();

      return action((enabled: boolean) => settings.set({ enabled }));
    }),
  });
};
