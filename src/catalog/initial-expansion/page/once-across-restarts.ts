import { observable, runInAction } from "mobx";
import { make } from "#core/container/injectable.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import { getPersistedInjectionToken } from "#storage/persisted-state/contracts.ts";

/** The names of what has been done once. */
export const onceAcrossRestartsPersistedStateInjectable = make(
  "once-across-restarts-persisted-state",
  (di) =>
    di.inject(getPersistedInjectionToken)(
      ["initial-navigator-expansion", "once"],
      observable.set<string>([], { deep: false }),
    ),
);

/** Does some work at its first call, and never again, also not after a restart. */
export const withOnceAcrossRestartsInjectable = make("with-once-across-restarts", (di) => {
  const persisted = di.inject(onceAcrossRestartsPersistedStateInjectable);

  return (work: MaybePromise<() => Promise<void>>, name: string) => async () => {
    const done = await persisted.promise();

    const isFirst = runInAction(() => {
      const isNew = !done.has(name);
      done.add(name);

      return isNew;
    });

    if (isFirst) {
      await (await work)();
    }
  };
});
