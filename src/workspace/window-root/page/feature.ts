/*
 * Gathers the injectables of this directory into two features. The first draws whatever is
 * contributed to a window and tells of failures, and the second adds the frame with its places and
 * the moving of the focus among parts. The second depends on the first, since its frame is itself
 * just one of the children that the first draws.
 */
import { utilityFeature } from "#core/basics/feature.ts";
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { applicationFeature } from "#core/lifecycle/feature.ts";
import { loggerFeature } from "#core/logging/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { modalQueueFeature } from "#ui/components/modal-queue/feature.ts";
import { modalStackFeature } from "#ui/components/modal-stack/feature.ts";
import { confirmDialogFeature } from "#ui/components/modals/feature.ts";
import { keyboardMouseShortcutsFeature } from "#ui/components/shortcuts/feature.ts";
import { errorBoundaryFeature } from "#ui/elements/error-boundaries/feature.ts";
import { routingFeature } from "#workspace/page-address/page/feature.ts";
import * as clearReactMeasures from "./clear-react-measures.ts";
import * as moveAmongParts from "./move-among-parts.ts";
import * as overlays from "./overlays.ts";
import * as render from "./render.tsx";
import * as rootLayout from "./root-layout.tsx";
import * as substitutes from "./substitutes.ts";
import * as tellOfContentFailure from "./tell-of-content-failure.ts";
import * as windowWentDown from "./window-went-down.ts";

/** Shows the user interface in every window. */
export const reactApplicationFeature = getFeature({
  id: "react-application",
  // Whole modules are passed, so an injectable exported from one of them needs no line of its own
  // here, while one in a new module needs that module added.
  register: (di) =>
    registerInjectablesFromModules(di, [
      clearReactMeasures,
      overlays,
      render,
      substitutes,
      tellOfContentFailure,
      windowWentDown,
    ]),
  dependencies: [
    applicationFeature,
    confirmDialogFeature,
    errorBoundaryFeature,
    loggerFeature,
    modalQueueFeature,
    modalStackFeature,
    utilityFeature,
  ],
});

/** The frame of the application window. */
export const rootLayoutFeature = getFeature({
  id: "root-layout-feature",
  // These two are not in the feature above, which by itself draws contributed children without a
  // frame and without F6.
  register: (di) => registerInjectablesFromModules(di, [moveAmongParts, rootLayout]),
  dependencies: [
    keyboardMouseShortcutsFeature,
    messagingFeature,
    reactApplicationFeature,
    routingFeature,
  ],
});
