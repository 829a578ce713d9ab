import { getFeature } from "#core/container/features/feature.ts";
import { iconFeature } from "#ui/components/icons/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { settingLayoutStylesheet } from "./setting-layout.tsx";

/** Headings, sections, and what else views are laid out with. */
export const presentationalComponentsFeature = getFeature({
  id: "presentational-components",
  register: () => {},
  dependencies: [elementComponentFeature, iconFeature],
});

export const settingLayoutFeature = getFeature({
  id: "setting-layout",
  register: (di) => di.register(settingLayoutStylesheet),
});

/** What their components take is there already. Extensions name them among their dependencies. */
export const horizontalLineFeature = getFeature({ id: "horizontal-line", register: () => {} });

export const scrollbarFeature = getFeature({
  id: "scrollbar",
  register: () => {},
  dependencies: [elementComponentFeature],
});
