import { getFeature } from "#core/container/features/feature.ts";
import { strangersFramesFeature } from "#shell/strangers-frames/page/feature.ts";
import { subWindowRendererFeature } from "#shell/sub-windows/page/feature.ts";
import { updatesRendererFeature } from "#shell/updates/page/feature.ts";
import { urlRouterRendererFeature } from "#shell/url-router/page/feature.ts";
import { windowMessagingRendererFeature } from "#shell/window-messaging/page/feature.ts";
import { windowZoomFeature } from "#shell/windows/page/feature.ts";

/** The application on the user's desktop, in every window. */
export const shellFeatureForPage = getFeature({
  id: "shell-for-page",
  register: () => {},
  dependencies: [
    windowZoomFeature,
    strangersFramesFeature,
    subWindowRendererFeature,
    windowMessagingRendererFeature,
    urlRouterRendererFeature,
    updatesRendererFeature,
  ],
});
