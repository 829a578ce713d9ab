import { getFeature } from "#core/container/features/feature.ts";
import {
  applicationMenuMainFeature,
  someMenuItemsKludgeFeature,
} from "#shell/application-menu/main/feature.ts";
import { ostrelCliMainFeature } from "#shell/command-line/main/feature.ts";
import { logsExportFeature } from "#shell/log-export/main/feature.ts";
import { strangersFramesMainFeature } from "#shell/strangers-frames/main/feature.ts";
import { subWindowMainFeature } from "#shell/sub-windows/main/feature.ts";
import { trayMainFeature } from "#shell/tray/main/feature.ts";
import { updatesMainFeature } from "#shell/updates/main/feature.ts";
import { urlRouterMainFeature } from "#shell/url-router/main/feature.ts";
import { windowMessagingMainFeature } from "#shell/window-messaging/main/feature.ts";
import {
  electronWindowMainFeature,
  windowControlsMainFeature,
  windowRecoveryFeature,
} from "#shell/windows/main/feature.ts";

/** The application on the user's desktop, in the main process. */
export const shellFeatureForMain = getFeature({
  id: "shell-for-main",
  register: () => {},
  dependencies: [
    ostrelCliMainFeature,
    electronWindowMainFeature,
    windowControlsMainFeature,
    windowRecoveryFeature,
    strangersFramesMainFeature,
    subWindowMainFeature,
    windowMessagingMainFeature,
    urlRouterMainFeature,
    applicationMenuMainFeature,
    someMenuItemsKludgeFeature,
    trayMainFeature,
    updatesMainFeature,
    logsExportFeature,
  ],
});
