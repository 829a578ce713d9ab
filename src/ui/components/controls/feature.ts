/*
 * Offers each control's stylesheet as a feature of its own, so that a user of one control needn't
 * register the others.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { radioStylesheet } from "./radio.tsx";
import { sliderStylesheet } from "./slider.tsx";
import { stepperStylesheet } from "./stepper.tsx";
import { Switch, switchStylesheet } from "./switch.tsx";

export const radioFeature = getFeature({
  id: "radio",
  register: (di) => di.register(radioStylesheet),
});

export const sliderFeature = getFeature({
  id: "slider",
  register: (di) => di.register(sliderStylesheet),
});

export const stepperFeature = getFeature({
  id: "stepper",
  register: (di) => di.register(stepperStylesheet),
});

/**
 * Unlike the others, it registers the component as well as its styles, and needs the feature of
 * element components.
 */
export const switchFeature = getFeature({
  id: "switch-feature",
  register: (di) => di.register(Switch, switchStylesheet),
  dependencies: [elementComponentFeature],
});
