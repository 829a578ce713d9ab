/*
 * Registers the welcome page together with what opens it in an empty window. It depends on the
 * main view, which supplies the tokens that both use to contribute, list and create tabs.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { electronRendererFeature } from "#core/desktop-operations/page/feature.ts";
import { iconFeature } from "#ui/components/icons/feature.ts";
import { linkFeature } from "#ui/components/links/feature.ts";
import { mainViewFeature } from "#workspace/main-view/page/feature.ts";
import * as openFirstTab from "./open-first-tab.ts";
import * as welcomePage from "./welcome-page.tsx";

/** The tab that users begin with. */
export const welcomeFeature = getFeature({
  id: "welcome",
  register: (di) => registerInjectablesFromModules(di, [openFirstTab, welcomePage]),
  dependencies: [electronRendererFeature, iconFeature, linkFeature, mainViewFeature],
});
