/*
 * Draws the window into the `#app` element after the application is loaded, and takes it away on
 * closing. The start passes the tree to the injected render function, which gives back the
 * function that unmounts it, and this serves as the stopper.
 */
import { createRoot } from "react-dom/client";
import {
  afterApplicationIsLoadedInjectionToken,
  onClosingOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";
import { expectDefined } from "#core/utilities/values/defined.ts";
import { renderInjectionToken } from "../contracts.ts";
import { moveElementsWhole } from "./move-elements-whole.ts";
import { ReactApplication } from "./react-application.tsx";
import { tellIfWindowWentDownInjectable } from "./window-went-down.ts";

export const renderInjectable = getInjectable({
  id: "render",
  injectionToken: renderInjectionToken,
  causesSideEffects: true,
  instantiate: () => async (element) => {
    // Comes before React places anything, so that its very first move of an element already keeps
    // focus and selection.
    moveElementsWhole();
    const root = createRoot(expectDefined(document.querySelector("#app")));
    root.render(element);

    return () => root.unmount();
  },
});

export const renderApplicationWhenApplicationIsReadyInjectable = getTemporalStartableStoppable({
  id: "render-application-when-application-is-ready",
  getStartAndGetStopper: (di) => {
    const render = di.inject(renderInjectionToken);
    const tellIfWindowWentDown = di.inject(tellIfWindowWentDownInjectable);

    return () => {
      // Not awaited, because it may wait for answers from others, and the window is to be drawn
      // meanwhile.
      void tellIfWindowWentDown();

      return render(<ReactApplication di={di} />);
    };
  },
  whenToStart: afterApplicationIsLoadedInjectionToken,
  whenToStop: onClosingOfApplicationInjectionToken,
});
