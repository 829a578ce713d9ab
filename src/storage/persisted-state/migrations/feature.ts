/*
 * Brings together the running of migrations and the persisted state that remembers which of them
 * have run.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { persistedStateFeature } from "../feature.ts";
import * as bookkeeping from "./bookkeeping.ts";
import { migrateInjectable } from "./migrate.ts";

/** Runs features' migrations of stored data. */
export const migrationsFeature = getFeature({
  id: "migrations",
  register: (di) => {
    // Takes the injectables from what the module exports, so one added there needs no line here.
    registerInjectablesFromModules(di, [bookkeeping]);
    di.register(migrateInjectable);
  },
  dependencies: [persistedStateFeature, applicationFeature, loggerFeature],
});
