import { copyFile, rm } from "node:fs/promises";
import { join } from "node:path";
import { getInjectable } from "#core/container/injectable.ts";
import { showFileSaveDialogInjectionToken } from "#core/desktop-operations/contracts.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { getMessageChannelListenerInjectable } from "#core/messaging/contracts.ts";
import { getMenuItemInjectable } from "#shell/application-menu/contracts.ts";
import { createTemporaryFolderInjectionToken } from "#storage/temporary-folders/main/contracts.ts";
import { logsExportChannel } from "../contracts.ts";
import { createLogsArchiveInjectable } from "./archive.ts";

/** Asks the user where to save their logs, and saves them there. */
export const exportLogFilesToArchiveInjectable = getInjectable({
  id: "export-log-files-to-archive",
  causesSideEffects: true,
  instantiate: (di) => {
    const logError = di.inject(logErrorInjectionToken);
    const showFileSaveDialog = di.inject(showFileSaveDialogInjectionToken);
    const createTemporaryFolder = di.inject(createTemporaryFolderInjectionToken);
    const createLogsArchive = di.inject(createLogsArchiveInjectable);

    const exportLogs = async () => {
      const name = `ostrel-logs-${Date.now()}.zip`;
      const { canceled, filePath } = await showFileSaveDialog({
        title: "Select file path to save Ostrel logs to",
        buttonLabel: "Save",
        defaultPath: name,
      });

      if (canceled || !filePath) {
        return;
      }

      const folder = await createTemporaryFolder("ostrel-logs");
      const archive = join(folder, name);

      try {
        await createLogsArchive(archive);
        await copyFile(archive, filePath);
      } finally {
        await rm(folder, { recursive: true }).catch((error) =>
          logError(`[LOGS-EXPORT] Could not remove temp logs archive ${archive}`, error),
        );
      }
    };

    return () =>
      exportLogs().catch((error) => logError("[LOGS-EXPORT] Could not export logs", error));
  },
});

export const logsExportMenuItemInjectable = getMenuItemInjectable(
  "logs-export-menu-item",
  (di) => ({
    kind: "clickable-menu-item",
    id: "logs-export",
    parentId: "help",
    label: "Export Support Logs",
    orderNumber: 120,
    onClick: () => void di.inject(exportLogFilesToArchiveInjectable)(),
  }),
);

export const logsExportListenerInjectable = getMessageChannelListenerInjectable({
  id: "logs-export-listener",
  channel: logsExportChannel,
  getHandler: (di) => di.inject(exportLogFilesToArchiveInjectable),
});
