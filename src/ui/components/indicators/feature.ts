import { getFeature } from "#core/container/features/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { badgeStylesheet } from "./badge.tsx";
import { spinnerStylesheet } from "./spinner.tsx";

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
