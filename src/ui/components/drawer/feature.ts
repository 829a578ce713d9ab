/*
 * Registers the drawer's size injectable and its stylesheet together, and lists as dependencies
 * the features for animation, badges, elements, icons and resizing anchors, so that one feature
 * brings along what the drawer is built on.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { animateFeature } from "#ui/components/animate/feature.ts";
import { iconFeature } from "#ui/components/icons/feature.ts";
import { badgeFeature } from "#ui/components/indicators/feature.ts";
import { resizingAnchorFeature } from "#ui/components/resizing-anchor/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { drawerSizeInjectable, drawerStylesheet } from "./drawer.tsx";

export const drawerFeature = getFeature({
  id: "drawer",
  register: (di) => di.register(drawerSizeInjectable, drawerStylesheet),
  dependencies: [
    animateFeature,
    badgeFeature,
    elementComponentFeature,
    iconFeature,
    resizingAnchorFeature,
  ],
});
