/*
 * Groups what the inputs have to register into features, so that an application can take the path
 * input or the editable list by itself. Both of these build on the basic input feature, which
 * brings the common styles and the icons.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { iconFeature } from "#ui/components/icons/feature.ts";
import { elementComponentFeature } from "#ui/elements/feature.ts";
import { checkboxStylesheet } from "./checkbox.tsx";
import { editableListStylesheet } from "./editable-list.tsx";
import {
  isPathInputValidatorInjectable,
  pathInputBrowsingInjectable,
  pathInputValidatorsInjectable,
} from "./path-input.tsx";
import { inputStylesheet } from "./stylesheet.ts";

export const inputFeature = getFeature({
  id: "input",
  // Only the styles are registered: the components are plain functions that are imported where
  // they are used.
  register: (di) => di.register(checkboxStylesheet, inputStylesheet),
  dependencies: [elementComponentFeature, iconFeature, loggerFeature],
});

/**
 * Has no dependencies, so validators can be had without styles and icons.
 */
export const inputValidatorsFeature = getFeature({
  id: "input-validators",
  register: (di) => di.register(isPathInputValidatorInjectable),
});

export const pathInputFeature = getFeature({
  id: "path-input",
  register: (di) => di.register(pathInputBrowsingInjectable, pathInputValidatorsInjectable),
  dependencies: [inputFeature, inputValidatorsFeature],
});

export const editableListFeature = getFeature({
  id: "editable-list",
  register: (di) => di.register(editableListStylesheet),
  dependencies: [inputFeature],
});
