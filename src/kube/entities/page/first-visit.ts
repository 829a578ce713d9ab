/*
 * Walks down the catalog after the application has loaded, by way of a migration. Watching the
 * children of a folder is what gets its sources asked, so the entities found serve merely to find
 * the next folders. `callForEntities` takes one step with a time limit, `doMigrationInjectable`
 * strings the steps together, and the last two injectables hand the walk to the migrations.
 */
import { when } from "mobx";
import { afterApplicationIsLoadedInjectionToken } from "#core/application/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import {
  type Migration,
  migrateInjectionToken,
} from "#storage/persisted-state/migrations/contracts.ts";
import {
  type EntityKind,
  rootEntity,
  watchForChildrenOfEntityInjectionToken,
} from "../contracts.ts";

// Once for each installation, the folders of the catalog that hold clusters are asked for what is in them, so that
// their sources have run before the user opens one.

const timeToAnswer = 5_000;

type Child = Pick<EntityKind, "kind"> & { readonly uid: string };

/** Gives the children of an entity once they are all there, or none after some time. */
export const callForEntitiesInjectable = make("call-for-entities", (di) => {
  const watchForChildren = di.inject(watchForChildrenOfEntityInjectionToken);

  return async (parentUid: string): Promise<readonly Child[]> => {
    const children = watchForChildren(parentUid);
    // `when` resolves without a value, so the condition leaves here what it saw last.
    let settled: readonly Child[] = [];

    try {
      await when(
        () => {
          settled = children.get().map(({ kind, metadata: { uid } }) => ({ kind, uid }));

          // An empty list counts as not answered yet, as does one with a "Loading" child among
          // others. A folder that really is empty therefore takes the full five seconds.
          return settled.length > 0 && settled.every(({ kind }) => kind !== "Loading");
        },
        { timeout: timeToAnswer },
      );

      return settled;
    } catch {
      // The time limit rejects the promise. Children seen until then are not given, as the list
      // may be incomplete.
      return [];
    }
  };
});

export const doMigrationInjectable = make("do-entity-aggregator-migration", (di) => {
  const callForEntities = di.inject(callForEntitiesInjectable);

  const callForChildren = async (children: readonly Child[], kind: string) => {
    const folder = children.find((child) => child.kind === kind);

    // Without such a folder there is nothing to wait for, and the path ends here.
    return folder ? callForEntities(folder.uid) : [];
  };

  // Three steps follow one another at most, so the walk takes no more than about 15 seconds. A
  // step that runs out of time gives no children, which ends its path.
  return async (): Promise<void> => {
    const roots = await callForEntities(rootEntity.metadata.uid);

    await Promise.all([
      callForChildren(roots, "AutoDiscovered").then((children) =>
        callForChildren(children, "LocalKubeConfigs"),
      ),
      callForChildren(roots, "OstrelSpacesRoot").then((spaces) =>
        Promise.all(spaces.map(({ uid }) => callForEntities(uid))),
      ),
    ]);
  };
});

export const migrationForEntityAggregatorInjectionToken = getInjectionToken2<() => Migration>({
  id: "migration-for-entity-aggregator",
  cardinality: "zero-or-many",
})();

export const legacyMigrationForEntityAggregatorInjectable = getInjectable({
  id: "legacy-migration-for-entity-aggregator",
  injectionToken: migrationForEntityAggregatorInjectionToken,
  instantiate: (di) => {
    const visit = di.inject(doMigrationInjectable);

    return {
      orderNumber: 10,
      // Not waited for: users who quit meanwhile would be told of data that stayed behind.
      migrate: () => void visit(),
    };
  },
});

export const migrationForEntityAggregatorTiming = getInjectable({
  id: "migration-for-entity-aggregator-timing",
  injectionToken: afterApplicationIsLoadedInjectionToken,
  tags: [applicationWindowOnly],
  // Waits for the migrations to run, but not for the visit, which `migrate` above merely starts.
  instantiate: (di) => ({
    run: async () => {
      const migrate = await di.inject(
        migrateInjectionToken,
        migrationForEntityAggregatorInjectionToken,
      );
      await migrate();
    },
  }),
});
