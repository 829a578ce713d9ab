/*
 * Joins the tabs component and the stylesheet of closable tabs into one feature, which depends on
 * those for the elements, icons, spinners and cut texts that tabs are drawn with.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { iconFeature } from "#ui/components/icons/feature.ts";
import { spinnerFeature } from "#ui/components/indicators/feature.ts";
import { cutTextFeature } from "#ui/components/texts/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { closableTabStylesheet } from "./closable-tab.tsx";
import { Tabs } from "./tabs.tsx";

export const tabsFeature = getFeature({
  id: "tabs",
  register: (di) => di.register(Tabs, closableTabStylesheet),
  dependencies: [cutTextFeature, elementComponentFeature, iconFeature, spinnerFeature],
});
