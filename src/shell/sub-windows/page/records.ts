import { computed, type IComputedValue } from "mobx";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";

/**
 * Gives each item of a list one record for as long as it is listed. Main tells the list anew with every
 * change; a record follows its item.
 */
export const createRecords = <Item, RecordOfItem>(
  list: IComputedValue<readonly Item[]>,
  getKey: (item: Item) => unknown,
  createRecord: (item: IComputedValue<Item>) => RecordOfItem,
) => {
  const records = new Map<unknown, RecordOfItem>();

  const listed = computed(() => new Map(list.get().map((item) => [getKey(item), item])), {
    keepAlive: true,
  });

  const toRecords = (items: Iterable<Item>): readonly RecordOfItem[] =>
    Array.from(items, (item) => {
      const key = getKey(item);

      return getOrInsertWith(records, key, () =>
        // It may be older than this window's list, and outlive its place there.
        createRecord(computed(() => listed.get().get(key) ?? item)),
      );
    });

  const reactive = computed(
    () => {
      const items = listed.get();

      for (const key of [...records.keys()].filter((each) => !items.has(each))) {
        records.delete(key);
      }

      return toRecords(items.values());
    },
    { keepAlive: true },
  );

  return { listed, toRecords, reactive };
};
