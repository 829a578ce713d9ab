import { getInjectionToken } from "#core/container/injection-token.ts";
import type { Runnable } from "#core/run-many/contracts.ts";

/** Runs in main before the file that holds the preferences is read for the first time. */
export const userPreferencesPreMigrationInjectionToken = getInjectionToken<Runnable>({
  id: "user-preferences-pre-migration",
});
