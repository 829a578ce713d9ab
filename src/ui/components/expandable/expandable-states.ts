/*
 * Remembers under a storage key whether a section is expanded, in one observable map that is
 * handed to the persisted state. Reading gives a computed value for a key, and the three changes
 * share one factory and differ only in how they get the next value from the present one.
 */
import { computed, observable, runInAction } from "mobx";
import {
  getInjectable,
  getInjectable2,
  getKeyedSingletonLifecycle,
  make,
} from "#core/container/injectable.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import {
  expandableCollapseInjectionToken,
  expandableExpandInjectionToken,
  expandableIsExpandedInjectionToken,
  expandableToggleInjectionToken,
} from "./contracts.ts";

export const expandableStatesInjectable = make("expandable-states", (di) =>
  di.inject(getPersistedInjectionToken)(
    "expandable-states",
    observable.map<string, boolean>([], { deep: false }),
  ),
);

export const expandableIsExpandedInjectable = getInjectable({
  id: "expandable-is-expanded",
  injectionToken: expandableIsExpandedInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  instantiate: (di, storageKey) => {
    const { reactive } = di.inject(expandableStatesInjectable);

    // Both a map that is not there yet and a key that was never set read as false, so sections
    // start collapsed.
    return computed(() => reactive.current()?.get(storageKey) ?? false);
  },
});

/** What changes nothing until the states are loaded. */
const getChange = (
  injectionToken: typeof expandableToggleInjectionToken,
  getNext: (isExpanded: boolean) => boolean,
) =>
  getInjectable2({
    id: injectionToken.id,
    injectionToken,
    instantiate: (di) => {
      const { reactive } = di.inject(expandableStatesInjectable)();

      return (storageKey) => () =>
        runInAction(() => {
          // Without a map the change is dropped and not made up for later. A key that was never
          // set counts as collapsed, so its first toggle stores true.
          const states = reactive.current();
          states?.set(storageKey, getNext(states.get(storageKey) ?? false));
        });
    },
  });

export const expandableExpandInjectable = getChange(expandableExpandInjectionToken, () => true);
export const expandableCollapseInjectable = getChange(
  expandableCollapseInjectionToken,
  () => false,
);
export const expandableToggleInjectable = getChange(
  expandableToggleInjectionToken,
  (isExpanded) => !isExpanded,
);
