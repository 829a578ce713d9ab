/*
 * Gives each group of indicators a feature of its own that registers its stylesheet, so that one
 * can be used without the others.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { badgeStylesheet } from "./badge.tsx";
import { lineProgressStylesheet } from "./line-progress.tsx";
import { spinnerStylesheet } from "./spinner.tsx";
import { podStatusBrickStylesheet } from "./status-bricks.tsx";

/**
 * Covers NewBadge too, which renders a Badge.
 */
export const badgeFeature = getFeature({
  id: "badge",
  register: (di) => di.register(badgeStylesheet),
  dependencies: [elementComponentFeature],
});

export const spinnerFeature = getFeature({
  id: "spinner",
  register: (di) => di.register(spinnerStylesheet),
  dependencies: [elementComponentFeature],
});

export const lineProgressFeature = getFeature({
  id: "line-progress",
  register: (di) => di.register(lineProgressStylesheet),
});

/**
 * Only PodStatusBrick needs these rules; StatusBrick gets its colour and size through element
 * props.
 */
export const statusBrickFeature = getFeature({
  id: "status-brick",
  register: (di) => di.register(podStatusBrickStylesheet),
});
