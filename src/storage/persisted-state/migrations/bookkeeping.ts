import { observable, runInAction } from "mobx";
import { getInjectable2, provide } from "#core/container/injectable.ts";
import { getPersistedInjectionToken } from "../contracts.ts";
import {
  clearPoisonedStateInjectionToken,
  type MigrationRecoveryRecord,
  type MigrationToken,
  recoveryRecordsInjectionToken,
} from "./contracts.ts";

const shallow = { deep: false };

/** The order numbers of a token's migrations that have run, or are never to run. */
export const appliedMigrationsInjectable = getInjectable2({
  id: "applied-migrations-persisted-state",
  consumptions: [getPersistedInjectionToken],
  instantiate: (di) => {
    const getPersisted = di.inject(getPersistedInjectionToken)();

    return ({ id }: MigrationToken) =>
      getPersisted(["migrations", id, "applied-migrations"], observable.set<number>([], shallow));
  },
});

/**
 * The order number of the migration that has begun, else false. Whether it has ended, too, tells the other
 * state: a crash may come between the two.
 */
export const poisonedStateInjectable = getInjectable2({
  id: "poisoned-persisted-state",
  consumptions: [getPersistedInjectionToken],
  instantiate: (di) => {
    const getPersisted = di.inject(getPersistedInjectionToken)();

    return ({ id }: MigrationToken) =>
      getPersisted(["migrations", id, "poisoned"], observable.box<number | false>(false, shallow));
  },
});

export const clearPoisonedStateInjectable = getInjectable2({
  id: "clear-poisoned-state",
  injectionToken: clearPoisonedStateInjectionToken,
  instantiate: (di) => {
    const getPoisonedState = di.inject(poisonedStateInjectable);

    return async (token) => {
      const poisoned = await getPoisonedState(token).promise();

      return () => runInAction(() => poisoned.set(false));
    };
  },
});

export const recoveryRecordsInjectable = provide(recoveryRecordsInjectionToken, (di) => {
  const getPersisted = di.inject(getPersistedInjectionToken);

  return getPersisted(
    ["migrations", "recovery-records"],
    observable.array<MigrationRecoveryRecord>([], shallow),
  );
});
