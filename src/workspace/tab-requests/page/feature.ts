/*
 * Registers the page's listeners for tab requests. They work on the main view's tabs and are
 * reached by messages, hence the two dependencies.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { mainViewFeature } from "#workspace/main-view/page/feature.ts";
import * as showTabs from "./show-tabs.ts";

/** Shows the tabs that the main process asks for. */
export const mainViewRendererKludgeFeature = getFeature({
  id: "main-view-renderer-kludge",
  register: (di) => registerInjectablesFromModules(di, [showTabs]),
  dependencies: [mainViewFeature, messagingFeature],
});
