/*
 * Binds the modules of the release notes into one feature and names the features that it builds
 * on. The injectables that the listed modules export are all registered together, and the tab then
 * collects the releases by their token. The notes of a further release thus need their module
 * imported and listed here, or the tab won't show them.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { iconFeature } from "#ui/components/icons/feature.ts";
import { linkFeature } from "#ui/components/links/feature.ts";
import { modalFeature } from "#ui/components/modals/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { mainViewFeature } from "#workspace/main-view/page/feature.ts";
import { navigationFeature } from "#workspace/navigation/page/feature.ts";
import { preferencesFeature } from "#workspace/preferences/page/feature.ts";
import * as placeLink from "./place-link.tsx";
import * as release20261120 from "./release-20261120.tsx";
import * as tab from "./tab.tsx";
import * as thumbnail from "./thumbnail.tsx";

/** Tells users what is new, in a tab that the application menu opens. */
export const releaseNotesFeature = getFeature({
  id: "release-notes-renderer",
  register: (di) =>
    registerInjectablesFromModules(di, [placeLink, release20261120, tab, thumbnail]),
  dependencies: [
    elementComponentFeature,
    iconFeature,
    linkFeature,
    mainViewFeature,
    modalFeature,
    navigationFeature,
    preferencesFeature,
  ],
});
