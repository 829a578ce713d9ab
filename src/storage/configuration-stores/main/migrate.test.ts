/*
 * Checks which migrations run for a recorded and a project version, what is left after a failed
 * one, and in which order they are collected. Most cases go through `migrateFrom`, whose
 * migrations only note their own version, so the list it returns shows what ran and in which
 * order.
 */
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getInjectionToken2 } from "#core/container/injection-token.ts";
import {
  type PersistentStorageMigration,
  persistentStorageMigrationsInjectable,
} from "../contracts.ts";
import { persistentStorageFeature } from "../feature.ts";
import { migrate } from "./migrate.ts";

/**
 * The same shape in which `migrate` keeps the version inside the content.
 */
const recordVersion = (version: string) => ({ __internal__: { migrations: { version } } });

const migrateFrom = (
  content: Readonly<Record<string, unknown>>,
  projectVersion: string,
  versions: readonly string[],
) => {
  const run: string[] = [];
  const migrations = Object.fromEntries(
    versions.map((version) => [version, () => void run.push(version)]),
  );

  return { run, ...migrate(content, { path: "/notebook.json", migrations, projectVersion }) };
};

// A version is due when it is above the recorded one and not above the project's: from 2.0.0 to
// 2.1.0 only 2.1.0 is. A recorded range counts as its lowest version, and an unreadable record as
// none.
it.each([
  { recorded: "2.0.0", project: "2.1.0", due: ["2.1.0"] },
  { recorded: undefined, project: "2.1.0", due: ["1.0.0", "2.0.0", "2.1.0"] },
  { recorded: "3.0.0", project: "2.1.0", due: [] },
  { recorded: ">=2.0.0", project: "2.1.0", due: ["2.1.0"] },
  { recorded: "nonsense", project: "1.0.0", due: ["1.0.0"] },
])("runs $due from version $recorded to $project", ({ recorded, project, due }) => {
  const before = recorded === undefined ? {} : recordVersion(recorded);
  const { run, content } = migrateFrom(before, project, ["1.0.0", "2.0.0", "2.1.0", "3.0.0"]);

  expect(run).toEqual(due);
  // Also holds for 3.0.0 with project 2.1.0: nothing runs, yet the recorded version goes down to
  // 2.1.0.
  expect(content).toEqual(recordVersion(project));
});

it("runs the migration of a range once for the versions that are in it", () => {
  const project = "2026.11.9-latest";

  expect(migrateFrom({}, project, [">=5.0.0"]).run).toEqual([">=5.0.0"]);
  // 4.0.0 lies outside the range and the project's version inside it, so the migration is due.
  // From 5.1.0, already inside, it is not.
  expect(migrateFrom(recordVersion("4.0.0"), project, [">=5.0.0"]).run).toEqual([">=5.0.0"]);
  expect(migrateFrom(recordVersion("5.1.0"), project, [">=5.0.0"]).run).toEqual([]);
});

it("undoes all that a failed migration has changed, and stays at the version before it", () => {
  const before = { pages: { first: ["a"] } };
  const { content, failure } = migrate(before, {
    path: "/notebook.json",
    projectVersion: "3.0.0",
    migrations: {
      "1.0.0": (file) => file.set("pages.second", ["b"]),
      "2.0.0": (file) => {
        file.delete("pages.first");
        // `get` gives a copy, so this push wouldn't reach the file even if the migration
        // succeeded.
        (file.get("pages.second") as string[]).push("c");
        throw new Error("torn page");
      },
      "3.0.0": (file) => file.clear(),
    },
  });

  // Version 1.0.0 is recorded with its own result, and 3.0.0 never gets to clear the file.
  expect(content).toEqual({ pages: { first: ["a"], second: ["b"] }, ...recordVersion("1.0.0") });
  expect(failure).toMatchObject({
    message:
      "Something went wrong during the migration! Changes applied to the store until this failed migration will be restored.",
    cause: { message: "torn page" },
  });
  // The content passed in must stay as it was, since migrations work on copies.
  expect(before).toEqual({ pages: { first: ["a"] } });
});

it("has the migrations of all features in the order of their versions", async () => {
  const di = createContainer("test");
  registerFeature(di, persistentStorageFeature);
  const token = getInjectionToken2<() => PersistentStorageMigration>({
    id: "notebook-migration",
    cardinality: "zero-or-many",
  })();

  for (const version of ["5.10.0", ">=6.0.0", "5.9.0", "5.9.0-beta.1"]) {
    const migration = { version, run: () => {} };
    di.register(
      getInjectable({ id: version, injectionToken: token, instantiate: () => migration }),
    );
  }

  // Text order would put 5.10.0 before 5.9.0. The keys of the object keep the order of insertion,
  // so they show how the migrations were sorted.
  expect(Object.keys(await di.inject(persistentStorageMigrationsInjectable, token))).toEqual([
    "5.9.0-beta.1",
    "5.9.0",
    "5.10.0",
    ">=6.0.0",
  ]);
});
