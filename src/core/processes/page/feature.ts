/*
 * Puts together what a window adds to the shared application lifecycle. The start is held until
 * main has loaded, then the frame is prepared, stylesheets included, and after loading the
 * listeners for closing and for unsaved texts are added. Both kinds of listener use the same
 * hand-over, which is why it is a module of its own. A start that fails is told in the window,
 * which can then be reloaded.
 */
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { environmentVariablesFeature } from "#core/platform/feature.ts";
import * as startOrTell from "../start-or-tell.ts";
import * as applyStylesheets from "./apply-stylesheets.ts";
import * as closeWithPage from "./close-with-page.ts";
import * as handOver from "./hand-over.ts";
import * as keepUnsavedTexts from "./keep-unsaved-texts.ts";
import * as prepareFrame from "./prepare-frame.ts";
import * as startOnceMainHasLoaded from "./start-once-main-has-loaded.ts";
import * as startWindow from "./start-window.ts";
import * as substitutes from "./substitutes.ts";

/** Lets a window start once main has loaded, and close with its page. */
export const applicationElectronRendererFeature = getFeature({
  id: "application-electron-renderer-feature",
  register: (di) =>
    registerInjectablesFromModules(di, [
      applyStylesheets,
      closeWithPage,
      handOver,
      keepUnsavedTexts,
      prepareFrame,
      startOnceMainHasLoaded,
      startWindow,
      substitutes,
      startOrTell,
    ]),
  dependencies: [utilityFeature, environmentVariablesFeature, applicationFeature],
});
