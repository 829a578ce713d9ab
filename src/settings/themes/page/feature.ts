/*
 * Registers with the container what a window needs to show a theme, in two features that can be
 * loaded apart. The first takes the injectables of four modules and brings along the features they
 * build on. The second holds nothing but two stylesheets and has no dependencies.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { applicationElectronRendererFeature } from "#core/processes/page/feature.ts";
import { timersFeature } from "#core/timers/feature.ts";
import { userPreferencesFeature } from "#settings/user-preferences/feature.ts";
import { themeFeature } from "../feature.ts";
import * as activeTheme from "./active-theme.ts";
import * as applyTheme from "./apply-theme.ts";
import { baseStylesheet } from "./base-stylesheets/base.ts";
import { layoutStylesheet } from "./base-stylesheets/layout.ts";
import * as substitutes from "./substitutes.ts";
import * as systemTheme from "./system-theme.ts";

/** Keeps the window in the theme that the user wants. */
export const themeRendererFeature = getFeature({
  id: "theme-renderer-feature",
  // Whole modules are passed, so an injectable that is added to one of the four needs no change
  // here, while a new module has to join the list.
  register: (di) =>
    registerInjectablesFromModules(di, [activeTheme, applyTheme, substitutes, systemTheme]),
  dependencies: [
    applicationElectronRendererFeature,
    loggerFeature,
    messagingFeature,
    themeFeature,
    timersFeature,
    userPreferencesFeature,
  ],
});

/** Fonts, measures and the look of plain elements. The stylesheets of all other features follow it. */
export const baseStylesheetsFeature = getFeature({
  id: "base-stylesheets",
  // Both sheets put some rules into the cascade layer `reset`, and those lose to unlayered rules
  // wherever they stand. Between other rules of equal specificity the later one wins.
  register: (di) => di.register(baseStylesheet, layoutStylesheet),
});
