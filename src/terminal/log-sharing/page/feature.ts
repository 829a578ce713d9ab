/*
 * Registers the share dialog, its toolbar button and the upload behind them as one feature. The
 * dependencies stand for what the two modules inject from elsewhere, such as the visible lines of
 * pod logs, so a new injection there may need a new entry here.
 */
import { ostrelPlatformConfigFeature } from "#account/configuration/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { fetchWindowFeature } from "#core/fetch/page/feature.ts";
import { podLogsFeature } from "#terminal/pod-logs/page/feature.ts";
import { notificationsFeature } from "#workspace/notifications/page/feature.ts";
import { reactApplicationFeature } from "#workspace/window-root/page/feature.ts";
import * as shareLogsDialog from "./share-logs-dialog.tsx";
import * as uploadLogs from "./upload-logs.ts";

/** Lets users show logs to others by a link. */
export const logSharingFeature = getFeature({
  id: "log-sharing-feature",
  register: (di) => registerInjectablesFromModules(di, [shareLogsDialog, uploadLogs]),
  dependencies: [
    fetchWindowFeature,
    ostrelPlatformConfigFeature,
    notificationsFeature,
    podLogsFeature,
    reactApplicationFeature,
  ],
});
