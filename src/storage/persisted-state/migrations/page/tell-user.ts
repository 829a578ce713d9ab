/*
 * Tells the user once the application is loaded that migrations were skipped, and then reports it
 * as telemetry. It works from the records that the skipping left in persisted state. Their `shown`
 * mark is stored with them, and keeps the same message from coming again at the next start.
 */
import { runInAction } from "mobx";
import { afterApplicationIsLoadedInjectionToken } from "#core/application/contracts.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import { showInfoNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { sendTelemetryEventInjectionToken } from "#core/telemetry/contracts.ts";
import { recoveryRecordsInjectionToken } from "../contracts.ts";

export const showMigrationRecoveryNotificationInjectable = getInjectable2({
  id: "show-migration-recovery-notification",
  injectionToken: afterApplicationIsLoadedInjectionToken,
  tags: [applicationWindowOnly],
  consumptions: [
    recoveryRecordsInjectionToken,
    sendTelemetryEventInjectionToken,
    showInfoNotificationInjectionToken,
  ],
  instantiate: (di) => {
    const getRecords = di.inject(recoveryRecordsInjectionToken);
    const getShowNotification = di.injectMaybe(showInfoNotificationInjectionToken);
    const getSendTelemetryEvent = di.injectMaybe(sendTelemetryEventInjectionToken);

    return () => ({
      run: async () => {
        const records = await getRecords().promise();
        const unshown = records.filter(({ shown }) => !shown);
        const showNotification = getShowNotification();

        // With nothing to show the message, the records stay unmarked, and a later start can still
        // tell the user.
        if (unshown.length === 0 || !showNotification) {
          return;
        }

        // Also drops the records shown earlier: one shown and one unshown become a single one, now
        // marked.
        runInAction(() => records.replace(unshown.map((record) => ({ ...record, shown: true }))));

        const tokenNames = unshown.map(({ tokenId }) => tokenId).join(", ");
        showNotification(
          `Some data could not be fully migrated from your previous version (${tokenNames}). If you notice missing settings, they may need to be reconfigured.`,
        );

        const sendTelemetryEvent = await getSendTelemetryEvent();
        // Counts migrations, not records: two records that skipped 2 and 3, and 1, give 3.
        await sendTelemetryEvent?.({
          name: "migrations",
          action: "poisoned-recovery",
          userInteraction: false,
          params: {
            tokenNames,
            skippedCount: unshown.flatMap((record) => record.skippedMigrationOrderNumbers).length,
          },
        });
      },
    });
  },
});
