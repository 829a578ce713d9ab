/*
 * Groups what makes up the machine id in the main process into two features. The first can do
 * without the second: it looks for a migration among the registered injectables and computes an id
 * if there is none. The second registers such a migration, and the removal of the old file once
 * the id is kept.
 */
import { appPathsFeature } from "#core/application-paths/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { fsFeature } from "#storage/file-system/feature.ts";
import { persistedStateFeature } from "#storage/persisted-state/feature.ts";
import * as computeMachineId from "./compute-machine-id.ts";
import * as machineId from "./machine-id.ts";
import * as migrateFromPreviousStore from "./migrate-from-previous-store.ts";
import * as nativeMachineId from "./native-machine-id.ts";
import * as substitutes from "./substitutes.ts";

/** Makes up the machine id, and keeps it. */
export const machineIdMainFeature = getFeature({
  id: "machine-id-main",
  register: (di) =>
    registerInjectablesFromModules(di, [machineId, computeMachineId, nativeMachineId, substitutes]),
  dependencies: [persistedStateFeature, messagingFeature, loggerFeature, varsFeature],
});

/** Takes over the machine id that an extension once kept. */
export const machineIdMigrateFromOstrelIdFeature = getFeature({
  id: "machine-id-migrate-from-ostrel-id",
  // The migration builds on tokens and the kept id of machineIdMainFeature, which is why that one
  // is a dependency and not the other way round.
  register: (di) => registerInjectablesFromModules(di, [migrateFromPreviousStore]),
  dependencies: [
    machineIdMainFeature,
    applicationFeature,
    appPathsFeature,
    fsFeature,
    utilityFeature,
  ],
});
