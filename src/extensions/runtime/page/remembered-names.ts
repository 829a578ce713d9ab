/*
 * Keeps the extension name for each feature id in persisted state, and looks a name up when the
 * owner of a tab is absent.
 */
import { observable, runInAction } from "mobx";
import type { Feature } from "#core/container/features/feature.ts";
import { make, provide } from "#core/container/injectable.ts";
import { isString } from "#core/utilities/values/guards.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { nameOfAbsentOwnerInjectionToken } from "#ui/components/tabs/absent-tab.tsx";

/** The names of extensions by the ids of their features. Tabs know these alone, also when the extension has gone. */
export const rememberedNamesInjectable = make("remembered-names-of-extensions", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["extensions", "names-by-feature"],
    observable.map<string, string>([], { deep: false }),
    isString,
  ),
);

export const rememberNameOfExtensionInjectable = make(
  "remember-name-of-extension",
  (di) =>
    async (name: string, features: readonly Feature[]): Promise<void> => {
      // Waits for the persisted map, so that the new names are added to those already stored. One
      // action sets them all, so observers react once, and an id that is already there gets the
      // new name.
      const names = await di.inject(rememberedNamesInjectable).promise();
      runInAction(() => {
        for (const { id } of features) {
          names.set(id, name);
        }
      });
    },
);

/**
 * Doesn't wait for the stored names: the answer is undefined while there is no map yet, as it is
 * for an unknown id.
 */
export const nameOfAbsentExtensionInjectable = provide(
  nameOfAbsentOwnerInjectionToken,
  (di) => (scopeId) => di.inject(rememberedNamesInjectable).reactive.current()?.get(scopeId),
);
