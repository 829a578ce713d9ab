import { observable, runInAction } from "mobx";
import { getInjectable2, provide } from "#core/container/injectable.ts";
import { isNumber } from "#core/utilities/values/guards.ts";
import { getPersistedInjectionToken } from "../contracts.ts";
import {
  clearPoisonedStateInjectionToken,
  type MigrationRecoveryRecord,
  type MigrationToken,
  recoveryRecordsInjectionToken,
} from "./contracts.ts";

const shallow = { deep: false };

/** In place of an order number, when nobody knows any more which migrations have run. */
const unknownMigration = -1;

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
      getPersisted(
        ["migrations", id, "poisoned"],
        observable.box<number | false>(false, shallow),
        (value) => value === false || isNumber(value),
        (poisoned) => runInAction(() => poisoned.set(unknownMigration)),
      );
  },
});

/** The order numbers of a token's migrations that have run, or are never to run. */
export const appliedMigrationsInjectable = getInjectable2({
  id: "applied-migrations-persisted-state",
  consumptions: [getPersistedInjectionToken],
  instantiate: (di) => {
    const getPersisted = di.inject(getPersistedInjectionToken)();
    const getPoisoned = di.inject(poisonedStateInjectable);

    return (token: MigrationToken) =>
      getPersisted(
        ["migrations", token.id, "applied-migrations"],
        observable.set<number>([], shallow),
        isNumber,
        // One that ran again would undo what the user has changed since.
        async () => {
          const poisoned = await getPoisoned(token).promise();
          runInAction(() => poisoned.set(unknownMigration));
        },
      );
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
