import type { IObservableArray } from "mobx";
import { onLoadOfApplicationInjectionToken } from "#core/application/contracts.ts";
import type { Alias } from "#core/container/alias.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getInjectionToken2, getServiceInjectionToken } from "#core/container/injection-token.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import type { Persisted } from "../contracts.ts";

/** A step that brings stored data into its new shape, once for each installation. */
export type Migration = {
  /** Unique among the migrations of a token, which run in this order. */
  readonly orderNumber: number;
  /** Waited for. The signal aborts as the application closes. */
  readonly migrate: (signal: AbortSignal) => unknown;
};

/** A feature's own token, for its migrations. Its id is a valid part of a storage key. */
export type MigrationToken = Alias<() => Migration>;

/**
 * Runs the migrations of a token that have not run before. When one fails or is cut off, it and the rest
 * never run: the user is told.
 *
 *     const migrate = await di.inject(migrateInjectionToken, proxyMigrationInjectionToken);
 *     await migrate();
 */
export const migrateInjectionToken = getInjectionToken2<
  (token: MigrationToken) => Promise<() => Promise<void>>
>({ id: "migrate", cardinality: "one" })();

/** Runs the migrations of a token as the application starts: to be registered beside the token. */
export const getMigrationRunnable = (token: MigrationToken) =>
  getInjectable({
    id: `migrate-all-${token.id}-on-application-start`,
    injectionToken: onLoadOfApplicationInjectionToken,
    tags: [applicationWindowOnly],
    instantiate: (di) => ({
      run: async () => {
        const migrate = await di.inject(migrateInjectionToken, token);
        await migrate();
      },
    }),
  });

/** Tells that migrations were skipped, and so that some of the user's data stayed behind. */
export type MigrationRecoveryRecord = {
  readonly tokenId: string;
  readonly skippedMigrationOrderNumbers: readonly number[];
  /** In milliseconds since the epoch. */
  readonly timestamp: number;
  /** Whether the user has been told. */
  readonly shown: boolean;
};

export const recoveryRecordsInjectionToken = getServiceInjectionToken<
  Persisted<IObservableArray<MigrationRecoveryRecord>>
>("migration-recovery-records");

/** Gives what lets the migrations of a token run again after one was cut off. */
export const clearPoisonedStateInjectionToken = getInjectionToken2<
  (token: MigrationToken) => Promise<() => void>
>({ id: "clear-poisoned-state", cardinality: "one" })();
