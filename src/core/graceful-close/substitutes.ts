/*
 * Replaces the disposer state in tests by one that also enters each disposer in the set that all
 * containers share. The items stay with their own container, so closing one does not run the work
 * of another.
 */
import { getGlobalOverride, getTestUtilRunnableForOverrides } from "#core/container/substitutes.ts";
import { globalDisposers } from "./contracts.ts";
import { disposerStateInjectable, type WorkItem } from "./disposer-state.ts";

export const testUtilRunnableInjectable = getTestUtilRunnableForOverrides({
  globalOverrides: [
    getGlobalOverride(disposerStateInjectable, () => {
      const items = new Set<WorkItem>();

      return {
        add: (item) => {
          items.add(item);
          globalDisposers.add(item.disposer);
        },
        delete: (item) => {
          items.delete(item);
          globalDisposers.delete(item.disposer);
        },
        values: () => items.values(),
      };
    }),
  ],
});
