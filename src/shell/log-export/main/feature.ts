import { appPathsFeature } from "#core/application-paths/feature.ts";
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { electronFeature } from "#core/desktop-operations/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { applicationMenuFeature } from "#shell/application-menu/feature.ts";
import { temporaryFoldersFeature } from "#storage/temporary-folders/main/feature.ts";
import * as archive from "./archive.ts";
import * as exportLogs from "./export-logs.ts";
import * as oldLogs from "./old-logs.ts";

/** Keeps the logs of the last weeks, and lets users save them for support: from the help menu, and from windows. */
export const logsExportFeature = getFeature({
  id: "logs-export",
  register: (di) => registerInjectablesFromModules(di, [archive, exportLogs, oldLogs]),
  dependencies: [
    messagingFeature,
    loggerFeature,
    varsFeature,
    applicationMenuFeature,
    utilityFeature,
    appPathsFeature,
    electronFeature,
    temporaryFoldersFeature,
  ],
});
