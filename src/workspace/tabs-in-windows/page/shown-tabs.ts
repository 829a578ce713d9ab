import { observable } from "mobx";
import { make } from "#core/container/injectable.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import type { Place } from "#shell/sub-windows/kinds/places/contracts.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import type { TabToLookUp } from "#workspace/tabs/contracts.ts";

/** The tabs that a window shows which is there for those of the main view, one at a time. */
export type TabWindow = {
  readonly shownTab?: TabToLookUp | undefined;
  /** Its history still leads to them. */
  readonly earlierTabs: readonly TabToLookUp[];
  /** Where the user goes as it opens, if it shows no tab yet. */
  readonly place?: Place | undefined;
  /** The application window still has what the user has typed in the tab. */
  readonly awaitsTexts?: boolean | undefined;
};

/** By the ids of the windows. Whatever is here is also there after a restart. */
export const tabWindowsInjectable = make("tab-windows", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["tabs-in-windows", "windows"],
    observable.map<string, TabWindow>({}, { deep: false }),
    isObject,
  ),
);
