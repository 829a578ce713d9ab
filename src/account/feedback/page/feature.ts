/*
 * Registers the page's side of feedback: the dialog, the function that opens it and sends the
 * answer, the listener and the top bar button. All of them are exports of one module.
 */
import { getFeature, registerInjectablesFromModules } from "#core/container/features/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { modalStackFeature } from "#ui/components/modal-stack/feature.ts";
import { sendFeedbackFeature } from "../feature.ts";
import * as sendFeedback from "./send-feedback.tsx";

/** Lets the user write to the makers. */
export const sendFeedbackRendererFeature = getFeature({
  id: "send-feedback-renderer",
  register: (di) => registerInjectablesFromModules(di, [sendFeedback]),
  dependencies: [modalStackFeature, messagingFeature, sendFeedbackFeature],
});
