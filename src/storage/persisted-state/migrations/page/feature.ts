import { getFeature } from "#core/container/features/feature.ts";
import { migrationsFeature } from "../feature.ts";
import { showMigrationRecoveryNotificationInjectable } from "./tell-user.ts";

/** Tells the user of data that could not be migrated. */
export const migrationRecoveryNotificationFeature = getFeature({
  id: "migration-recovery-notification",
  register: (di) => di.register(showMigrationRecoveryNotificationInjectable),
  dependencies: [migrationsFeature],
});
