/*
 * Registers what makes up the preferences tab: how it is opened, which pages it has and how it is
 * drawn. The main view and the navigation are dependencies because opening works through their
 * tokens.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { iconFeature } from "#ui/components/icons/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { mainViewFeature } from "#workspace/main-view/page/feature.ts";
import { navigationFeature } from "#workspace/navigation/page/feature.ts";
import * as opening from "./opening.ts";
import * as pages from "./pages.ts";
import * as view from "./view.tsx";

/** The preferences in a tab of their own, with the pages that features bring. */
export const preferencesFeature = getFeature({
  id: "preferences",
  register: (di) => registerInjectablesFromModules(di, [opening, pages, view]),
  dependencies: [elementComponentFeature, iconFeature, mainViewFeature, navigationFeature],
});
