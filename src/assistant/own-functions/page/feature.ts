import { askAiFunctionsFeature } from "#assistant/ask-ai-functions/page/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import * as navigator from "./navigator.ts";
import * as notifications from "./notifications.ts";
import * as preferences from "./preferences.ts";
import * as resources from "./resources.ts";
import * as tabs from "./tabs.ts";

/** What AI tools may have the application itself do. */
export const askAiOstrelFunctionsFeature = getFeature({
  id: "ask-ai-ostrel-functions",
  register: (di) =>
    registerInjectablesFromModules(di, [navigator, notifications, preferences, resources, tabs]),
  dependencies: [askAiFunctionsFeature],
});
