import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { ostrelCliMainFeature } from "#shell/command-line/main/feature.ts";
import { electronWindowMainFeature } from "#shell/windows/main/feature.ts";
import * as publishing from "./publishing.ts";

/** Lets AI tools ask the user to publish the extension that they have built. */
export const aiToolPublishingMainFeature = getFeature({
  id: "ai-tool-publishing-main",
  register: (di) => registerInjectablesFromModules(di, [publishing]),
  dependencies: [electronWindowMainFeature, messagingFeature, ostrelCliMainFeature, utilityFeature],
});
