/*
 * Holds the hotbar's state: the entries, the banks, which bank is current and whether the bar is
 * shown. Each is persisted on its own and loads asynchronously, so the computed values fall back
 * to defaults until then, while the methods that change something first await what they need.
 * Entries of all banks share one flat list and are told apart by the `pageId` of their slot.
 */
import { computed, type IObservableArray, observable, runInAction } from "mobx";
import { getRandomIdInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import { type HotbarItem, isSameHotbarItem } from "../contracts.ts";

/** How many items a bank has room for. */
export const slotCount = 12;

type HotbarSlot = {
  readonly slotNumber: number;
  /** The id of the bank. */
  readonly pageId: string;
};

type HotbarEntry = { readonly item: HotbarItem; readonly slot: HotbarSlot };

const firstBankId = "first";

const isSameSlot = (one: HotbarSlot, other: HotbarSlot) =>
  one.pageId === other.pageId && one.slotNumber === other.slotNumber;

/** The pinned items with their places. The user sees one bank at a time. */
export const hotbarInjectable = make("hotbar", (di) => {
  const getPersisted = di.inject(getPersistedInjectionToken);
  const persisted = {
    entries: getPersisted(
      ["hotbar", "entries"],
      observable.array<HotbarEntry>([], { deep: false }),
      isObject,
    ),
    bankIds: getPersisted(
      ["hotbar", "banks"],
      observable.array<string>([firstBankId], { deep: false }),
    ),
    currentBankId: getPersisted(
      ["hotbar", "current-bank"],
      observable.box(firstBankId, { deep: false }),
    ),
    // Until the user decides, the bar is there once something is pinned.
    isShown: getPersisted(
      ["hotbar", "is-shown"],
      observable.box<boolean | null>(null, { deep: false }),
    ),
  };

  const entries = computed(
    (): readonly HotbarEntry[] => persisted.entries.reactive.current() ?? [],
  );
  const bankIds = computed(
    (): readonly string[] => persisted.bankIds.reactive.current() ?? [firstBankId],
  );
  // The stored id counts only while it is in the list of banks. With banks "first" and "b" and a
  // stored "c", the result is "first".
  const currentBankId = computed(() => {
    const id = persisted.currentBankId.reactive.current()?.get() ?? firstBankId;

    return bankIds.get().includes(id) ? id : (bankIds.get()[0] ?? firstBankId);
  });

  // False until the user's choice has loaded, so the bar doesn't appear just to vanish again. A
  // loaded null means no choice yet, and then the number of entries decides.
  const isShown = computed(() => {
    const choice = persisted.isShown.reactive.current();

    return choice !== undefined && (choice.get() ?? entries.get().length > 0);
  });

  const entriesOfBank = computed(() =>
    entries.get().filter(({ slot }) => slot.pageId === currentBankId.get()),
  );

  const changeEntries = async <Outcome>(
    change: (current: IObservableArray<HotbarEntry>) => Outcome,
  ): Promise<Outcome> => {
    // The banks are awaited along with the entries because changes read `currentBankId` and `find`
    // synchronously, and would otherwise work on the default bank.
    const current = await persisted.entries.promise();
    await persisted.bankIds.promise();
    await persisted.currentBankId.promise();

    // The change must do its work synchronously, as what it does after an await of its own would
    // fall outside the action. What it returns is passed on, and what it throws rejects the
    // promise.
    return runInAction(() => change(current));
  };

  const selectBank = async (id: string) => {
    const current = await persisted.currentBankId.promise();
    runInAction(() => current.set(id));
  };

  return {
    isShown,
    bankIds,
    currentBankId,
    entriesOfBank,
    changeEntries,
    selectBank,
    // Searches the current bank only, unlike `move`, which looks through all entries.
    find: (item: HotbarItem) =>
      entriesOfBank.get().find((entry) => isSameHotbarItem(entry.item, item)),
    toggle: async () => {
      const choice = await persisted.isShown.promise();
      // Without a choice, `isShown` depends on the entries. With null stored and three items
      // pinned the bar is shown, so the first toggle must store false, which needs the entries
      // loaded.
      await persisted.entries.promise();
      runInAction(() => choice.set(!isShown.get()));
    },
    addBank: async () => {
      const id = di.inject(getRandomIdInjectionToken)();
      const ids = await persisted.bankIds.promise();
      // The bank joins the list before it is selected, since `currentBankId` ignores an id that
      // the list doesn't have.
      runInAction(() => ids.push(id));
      await selectBank(id);
    },
    /** With all that is pinned there. */
    removeBank: async (id: string) => {
      // The neighbour is picked while the bank is still in the list. With "first", "b" and "c",
      // removing "b" leads to "first", and removing "first" leads to "b".
      const ids = await persisted.bankIds.promise();
      const neighbour = ids[ids.indexOf(id) - 1] ?? ids[1] ?? firstBankId;
      await changeEntries((current) =>
        current.replace(current.filter(({ slot }) => slot.pageId !== id)),
      );
      // Selected before the id leaves the list, so the current bank doesn't fall back to the first
      // one in between.
      await selectBank(neighbour);
      runInAction(() => ids.remove(id));
    },
    /** What is in the slot already goes where the item comes from. */
    move: (item: HotbarItem, to: HotbarSlot) =>
      changeEntries((current) => {
        // An item that isn't pinned leaves everything as it is.
        const moved = current.find((entry) => isSameHotbarItem(entry.item, item));

        if (moved) {
          current.replace(
            current.map((entry) => {
              // Comes before the check for the target slot, so that an item dropped on its own
              // place simply stays. With one item in slot 2 and another in slot 5, moving the
              // first to 5 puts the second in 2.
              if (entry === moved) {
                return { ...entry, slot: to };
              }

              return isSameSlot(entry.slot, to) ? { ...entry, slot: moved.slot } : entry;
            }),
          );
        }
      }),
  };
});
