/*
 * Puts the stylesheet of buttons into the container as one feature.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { buttonStylesheet } from "./button.tsx";

export const buttonFeature = getFeature({
  id: "button",
  register: (di) => di.register(buttonStylesheet),
});
