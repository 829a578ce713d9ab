/*
 * Keeps one persisted record per template key, with its decision, caps and uses. Reading gives the
 * default for a missing record or a store not yet loaded. Changing merges the given fields into
 * the present record and puts a new one in its place.
 */
import { observable, runInAction } from "mobx";
import { make } from "#core/container/injectable.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";
import {
  getDefaultRecord,
  getRecordKey,
  type TemplateRecord,
  type TemplateRecordRef,
} from "../records.ts";

/**
 * The map is shallow, so a record's own fields aren't observed; a change has to replace the whole
 * record to be noticed.
 */
export const templateRecordsInjectable = make("ask-ai-template-records", (di) =>
  di.inject(getPersistedInjectionToken)(
    ["ask-ai", "templates"],
    observable.map<string, TemplateRecord>([], { deep: false }),
    isObject,
  ),
);

/** Reads and changes a record, which is there as soon as it is asked for. */
export const recordStoreInjectable = make("ask-ai-template-record-store", (di) => {
  const persisted = di.inject(templateRecordsInjectable);
  const find = (ref: TemplateRecordRef) =>
    persisted.reactive.current()?.get(getRecordKey(ref)) ?? getDefaultRecord(ref);

  return {
    untilLoaded: () => persisted.promise(),
    find,
    /** Does nothing before the records are there. */
    change: (ref: TemplateRecordRef, changes: Partial<TemplateRecord>) => {
      const records = persisted.reactive.current();
      // An approval or denial given as undefined overrides the stored one here and is then left
      // out below, which is how a caller removes it.
      const { approval, denial, ...others } = { ...find(ref), ...changes };

      runInAction(() =>
        records?.set(getRecordKey(ref), {
          ...others,
          ...(approval && { approval }),
          ...(denial && { denial }),
        }),
      );
    },
  };
});
