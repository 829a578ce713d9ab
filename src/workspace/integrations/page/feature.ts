/*
 * Joins the integrations page to the preferences as one feature: one module brings the tab and its
 * components, the other decides which sections and items they show. The dependencies cover the
 * preferences, the elements and the connector tables.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { integrationConnectorCommonFeature } from "#ui/components/connector-tables/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { preferencesFeature } from "#workspace/preferences/page/feature.ts";
import * as preferencePage from "./preference-page.tsx";
import * as sections from "./sections.ts";

/** The page of the preferences with all that the application can be connected with. */
export const integrationsPreferencesFeature = getFeature({
  id: "integrations-preferences",
  register: (di) => registerInjectablesFromModules(di, [preferencePage, sections]),
  dependencies: [elementComponentFeature, integrationConnectorCommonFeature, preferencesFeature],
});
