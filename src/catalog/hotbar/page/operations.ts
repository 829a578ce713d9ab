/*
 * Carries out what can be asked of the hotbar through its contracts: to look up, pin and unpin
 * items, to keep data for them and to highlight the bar. Pinning and unpinning go through
 * `changeEntries` of the shared state, which waits for the stored values and then runs the change
 * in one MobX action. Lookups see the current bank and not the others.
 */
import { range } from "es-toolkit";
import { computed, observable, runInAction } from "mobx";
import {
  getInjectable,
  getKeyedSingletonLifecycle,
  make,
  provide,
} from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import { result } from "#core/utilities/results/result.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import {
  getPersistedInjectionToken,
  toStorageKeySegment,
} from "#storage/persisted-state/contracts.ts";
import {
  ejectHotbarItemInjectionToken,
  type HotbarRefusal,
  hasHotbarItemInjectionToken,
  hasHotbarItemReactiveInjectionToken,
  highlightHotbarInjectionToken,
  hotbarItemComponentInjectionToken,
  hotbarItemPersistedDataInjectionToken,
  insertHotbarItemInjectionToken,
  parseHotbarItemKindId,
} from "../contracts.ts";
import { hotbarInjectable, slotCount } from "./state.ts";

export const hasHotbarItemReactiveInjectable = provide(
  hasHotbarItemReactiveInjectionToken,
  (di) => {
    const { find } = di.inject(hotbarInjectable);

    // Gives false also while the entries are still loading, and follows a switch of banks, since
    // `find` reads the current one.
    return (item) => computed(() => find(item) !== undefined);
  },
);

export const hasHotbarItemInjectable = provide(hasHotbarItemInjectionToken, (di) => {
  const { changeEntries, find } = di.inject(hotbarInjectable);

  // Changes nothing. It goes through `changeEntries` for the wait, so that the answer comes from
  // the stored entries and not from the empty list before them.
  return (item) => changeEntries(() => find(item) !== undefined);
});

export const insertHotbarItemInjectable = provide(insertHotbarItemInjectionToken, (di) => {
  const { changeEntries, currentBankId } = di.inject(hotbarInjectable);
  const logWarning = di.inject(logWarningInjectionToken);
  const tellTelemetry = di.inject(tellTelemetryInjectionToken);

  const refuse = (refusal: HotbarRefusal, message: string) => {
    logWarning(`[HOTBAR]: ${message}`);

    // Goes through whatever is registered, so the caller gets the refusal as a result even if
    // nothing here can show it.
    for (const showError of di.injectMany(showErrorNotificationInjectionToken)) {
      showError(message);
    }

    return result.error(refusal);
  };

  // A kind id holds the kind together with its scopes, and components are registered under first
  // one and then the other, so the id is taken apart before asking.
  const isRegistered = (kindId: string) => {
    const { kind, scopeIds } = parseHotbarItemKindId(kindId);

    return di.hasRegistrations(hotbarItemComponentInjectionToken.for(kind).for(scopeIds));
  };

  return ({ id, kind }) =>
    changeEntries((entries) => {
      const pageId = currentBankId.get();
      const taken = entries
        .filter(({ slot }) => slot.pageId === pageId)
        .map(({ slot }) => slot.slotNumber);
      // The lowest free number, so gaps are filled first: with 0, 1 and 3 taken it is 2, and with
      // 0 to 11 taken there is none.
      const slotNumber = range(slotCount).find((number) => !taken.includes(number));

      // Compared with undefined because slot 0 is a valid place.
      if (slotNumber === undefined) {
        return refuse(
          "no-free-slots",
          "Cannot add hotbar item to a full bank. To add more items, create a new bank.",
        );
      }

      if (!isRegistered(kind)) {
        return refuse("unknown-kind", `Cannot add hotbar item with unknown kind "${kind}"`);
      }

      // Runs in the same synchronous action as the search for a slot, so two inserts at once can't
      // pick the same one.
      entries.push({ item: { id, kind }, slot: { slotNumber, pageId } });

      tellTelemetry({
        name: "hotbar",
        action: "add-item",
        userInteraction: true,
        params: { kind },
      });

      return result.ok();
    });
});

export const ejectHotbarItemInjectable = provide(ejectHotbarItemInjectionToken, (di) => {
  const { changeEntries, find } = di.inject(hotbarInjectable);

  return (item) =>
    changeEntries((entries) => {
      // An item pinned only in another bank isn't found, and the error then rejects the caller's
      // promise. `remove` goes by identity, which works because the shallow array keeps the very
      // objects that `find` returns.
      const entry = find(item);

      if (!entry) {
        throw new Error(
          `Tried to remove hotbar item "${item.id}" of kind "${item.kind}", but it is not in the hotbar.`,
        );
      }

      entries.remove(entry);
    });
});

export const hotbarItemPersistedDataInjectable = getInjectable({
  id: "hotbar-item-persisted-data",
  injectionToken: hotbarItemPersistedDataInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<string>(),
  // Each kind has its own stored map, from the id of an item to its data.
  instantiate: (di, kindId: string) => {
    const persisted = di.inject(getPersistedInjectionToken)(
      ["hotbar", "data", toStorageKeySegment(kindId)],
      observable.map<string, { readonly persistedData: unknown }>([], { deep: false }),
      isObject,
    );

    return {
      // Undefined stands both for data not loaded yet and for an item without data.
      read: (id: string) => computed(() => persisted.reactive.current()?.get(id)),
      write: async (id: string, persistedData: unknown) => {
        // Waits for the stored map, so that the write lands in it. The whole record is replaced,
        // as the shallow map would not notice a change inside one.
        const data = await persisted.promise();
        runInAction(() => data.set(id, { persistedData }));
      },
    };
  },
});

/** In milliseconds. */
const highlightTime = 1_200;

export const hotbarIsHighlightedInjectable = make("hotbar-is-highlighted", () =>
  observable.box(false),
);

export const highlightHotbarInjectable = provide(highlightHotbarInjectionToken, (di) => {
  const isHighlighted = di.inject(hotbarIsHighlightedInjectable);
  const setControlledTimeout = di.inject(setControlledTimeoutInjectionToken);
  const set = (value: boolean) => runInAction(() => isHighlighted.set(value));

  return () => {
    set(true);
    setControlledTimeout(() => set(false), highlightTime);
  };
});
