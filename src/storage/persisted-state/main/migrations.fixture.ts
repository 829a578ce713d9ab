/*
 * Builds migrations for tests from bare order numbers and one callback that they share. They are
 * registered under a token that takes any number of them, and then run either at once in a given
 * container or, by way of a feature, as the application starts.
 */
import type { Container } from "#core/container/di.ts";
import { type Feature, getFeature } from "#core/container/features/feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import {
  getMigrationRunnable,
  type Migration,
  migrateInjectionToken,
} from "#storage/persisted-state/migrations/contracts.ts";
import { migrationsFeature } from "#storage/persisted-state/migrations/feature.ts";

export const someMigrationInjectionToken = getInjectionToken2<() => Migration>({
  id: "some-migrations",
  cardinality: "zero-or-many",
})();

type Run = (orderNumber: number) => unknown;

const getMigrations = (orderNumbers: readonly number[], run: Run) =>
  orderNumbers.map((orderNumber, index) =>
    getInjectable({
      id: `migration-${index}`,
      injectionToken: someMigrationInjectionToken,
      // The id comes from the index, so order numbers may repeat: [1, 5, 5] makes "migration-1"
      // and "migration-2" both 5.
      instantiate: () => ({ orderNumber, migrate: () => run(orderNumber) }),
    }),
  );

/** Runs migrations with these order numbers, which all do the same. */
export const migrate = async (di: Container, orderNumbers: readonly number[], run: Run) => {
  // They must be registered before the next line asks for whatever runs the migrations of this
  // token.
  di.register(...getMigrations(orderNumbers, run));
  const migrateAll = await di.inject(migrateInjectionToken, someMigrationInjectionToken);
  await migrateAll();
};

/** Runs such migrations as the application starts. */
export const getMigratingFeature = (orderNumbers: readonly number[], run: Run): Feature =>
  getFeature({
    id: "migrating",
    register: (di) =>
      di.register(
        ...getMigrations(orderNumbers, run),
        getMigrationRunnable(someMigrationInjectionToken),
      ),
    dependencies: [migrationsFeature],
  });
