/*
 * Turns the exports of notice.tsx into one feature and lists the features it relies on: desktop
 * operations for the translation check and the browser, the platform for build settings,
 * telemetry, and the modal with its queue.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { electronRendererFeature } from "#core/desktop-operations/page/feature.ts";
import { varsFeature } from "#core/platform/feature.ts";
import { tellingTelemetryFeature } from "#core/telemetry/feature.ts";
import { modalQueueFeature } from "#ui/components/modal-queue/feature.ts";
import { modalFeature } from "#ui/components/modals/feature.ts";
import * as notice from "./notice.tsx";

/** Recommends the native build to users of a Mac that has to translate the application. */
export const architectureMismatchModalFeature = getFeature({
  id: "architecture-mismatch-modal",
  // The module is passed whole, so another injectable exported from notice.tsx needs no new line
  // here.
  register: (di) => registerInjectablesFromModules(di, [notice]),
  dependencies: [
    electronRendererFeature,
    modalFeature,
    modalQueueFeature,
    tellingTelemetryFeature,
    varsFeature,
  ],
});
