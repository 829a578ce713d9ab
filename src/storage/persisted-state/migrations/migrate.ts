/*
 * Runs the migrations of a token one after another, and sees to it that one that was cut off is
 * not run again. Two persisted states carry this across starts: the number of the migration begun
 * last, and the set of those that are done. The first is on disk before a migration starts, the
 * second is extended after it ends, so a number that has begun but is not in the set tells of an
 * interruption. What is left is then skipped and recorded for the user.
 */
import { runInAction } from "mobx";
import { gracefulApplicationCloseSignalInjectionToken } from "#core/application/contracts.ts";
import type { Di } from "#core/container/di.ts";
import { getInjectable, getKeyedSingletonLifecycle } from "#core/container/injectable.ts";
import { logErrorInjectionToken, logWarningInjectionToken } from "#core/logging/contracts.ts";
import { byOrderNumber } from "#core/utilities/contributions/order.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { runExclusivelyInjectionToken, untilPersistedInjectionToken } from "../contracts.ts";
import {
  appliedMigrationsInjectable,
  poisonedStateInjectable,
  recoveryRecordsInjectable,
} from "./bookkeeping.ts";
import { type Migration, type MigrationToken, migrateInjectionToken } from "./contracts.ts";

/** Gives the migrations of a token in their order. */
const getMigrations = (di: Di, token: MigrationToken) => {
  const migrations = di
    .injectManyWithMeta(token)
    .map(({ instance, meta }) => ({ ...instance, id: meta.id }))
    .toSorted(byOrderNumber);

  // The set of applied migrations holds nothing but these numbers, so two that share one could not
  // be told apart: once the first had run, the other would count as done.
  for (const [orderNumber, alike] of Map.groupBy(migrations, (each) => each.orderNumber)) {
    if (alike.length > 1) {
      const ids = alike.map(({ id }) => `"${id}"`).join(", ");

      throw new Error(
        `Cannot run migrations for (${token.id}), the migrations ${ids} have conflicting orderNumbers of ${orderNumber}`,
      );
    }
  }

  return migrations;
};

export const migrateInjectable = getInjectable({
  id: "migrate",
  injectionToken: migrateInjectionToken,
  lifecycle: getKeyedSingletonLifecycle<MigrationToken>(),
  instantiate: async (di, token: MigrationToken) => {
    const signal = di.inject(gracefulApplicationCloseSignalInjectionToken);
    const logError = di.inject(logErrorInjectionToken);
    const logWarning = di.inject(logWarningInjectionToken);
    const untilPersisted = di.inject(untilPersistedInjectionToken);
    const runExclusively = di.inject(runExclusivelyInjectionToken);
    const poisoned = await di.inject(poisonedStateInjectable, token).promise();
    const applied = await di.inject(appliedMigrationsInjectable, token).promise();

    /** What comes next must not reach the disk before it. */
    const persist = async (change: () => unknown) => {
      runInAction(change);
      await untilPersisted();
    };

    /** Those that come after one that failed may build on it. */
    const skip = async (migrations: readonly Migration[]) => {
      const orderNumbers = migrations.map(({ orderNumber }) => orderNumber);
      const records = await di.inject(recoveryRecordsInjectable).promise();

      await persist(() =>
        records.push({
          tokenId: token.id,
          skippedMigrationOrderNumbers: orderNumbers,
          timestamp: Date.now(),
          shown: false,
        }),
      );
      // After the record, not before: a crash between the two makes the next start skip and record
      // again, while the other order could leave the user untold.
      await persist(() => orderNumbers.forEach((orderNumber) => void applied.add(orderNumber)));
    };

    const runInOrder = async (migrations: readonly Migration[]) => {
      for (const [index, { orderNumber, migrate }] of migrations.entries()) {
        await persist(() => poisoned.set(orderNumber));

        try {
          await migrate(signal);
        } catch (error) {
          logError(
            `Migration #${orderNumber} for (${token.id}) failed: ${formatUnknownError(error)}`,
          );
          // With migrations 1, 2 and 3, a failure of 2 at index 1 skips 2 and 3, and 1 stays
          // applied.
          await skip(migrations.slice(index));

          return;
        }

        // It may have changed persisted state itself.
        await untilPersisted();
        await persist(() => applied.add(orderNumber));
      }
    };

    const migrateAll = async () => {
      // Looked up at each call, so a later call leaves out what an earlier one has applied or
      // skipped.
      const unapplied = getMigrations(di, token).filter((each) => !applied.has(each.orderNumber));
      const begun = poisoned.get();

      // With 2 begun and 1 and 2 applied, the cut came after 2 had ended, and 3 runs. With 2 begun
      // and only 1 applied, 2 may be half done, and 2 and 3 are skipped. The -1 of lost
      // bookkeeping leads to skipping too, unless a migration has that number.
      if (begun === false || applied.has(begun)) {
        await runInOrder(unapplied);
      } else if (unapplied.length > 0) {
        logWarning(
          `Previous migrations for (${token.id}) were poisoned by a prior failure or interruption. Skipping ${unapplied.length} unapplied migration(s) and recording recovery info.`,
        );
        await skip(unapplied);
      }

      runInAction(() => poisoned.set(false));
    };

    return async () => {
      try {
        await runExclusively(`migrations-of-${token.id}`, migrateAll);
      } catch (error) {
        // A migration that throws is dealt with in `runInOrder`. Conflicting order numbers end
        // here, before any has run, and the caller's promise still resolves.
        logError(
          `Unexpected error during migrations for (${token.id}): ${formatUnknownError(error)}`,
        );
      }
    };
  },
});
