/*
 * Adds an item for feedback to the Help menu of the main process. The item holds no dialog itself:
 * a click only sends a message to the application window.
 */
import { getFeature } from "#core/container/features/feature.ts";
import { electronMainFeature } from "#core/desktop-operations/main/feature.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { getMenuItemInjectable } from "#shell/application-menu/contracts.ts";
import { tellApplicationWindowInjectionToken } from "#shell/windows/main/contracts.ts";
import { sendFeedbackRequestedChannel } from "../contracts.ts";
import { sendFeedbackFeature } from "../feature.ts";
import { sendFeedbackIsOfferedInjectable } from "../is-offered.ts";

/**
 * The observable itself is passed as the visibility, not its present value, so that the item can
 * follow when telemetry is turned on or off.
 */
const sendFeedbackMenuItemInjectable = getMenuItemInjectable("send-feedback-menu-item", (di) => ({
  kind: "clickable-menu-item",
  id: "send-feedback",
  parentId: "help",
  label: "Send Feedback",
  orderNumber: 60,
  isVisible: di.inject(sendFeedbackIsOfferedInjectable),
  onClick: () => di.inject(tellApplicationWindowInjectionToken)(sendFeedbackRequestedChannel),
}));

/** Lets the user write to the makers from the application menu. */
export const sendFeedbackMainFeature = getFeature({
  id: "send-feedback-main",
  register: (di) => di.register(sendFeedbackMenuItemInjectable),
  dependencies: [electronMainFeature, messagingFeature, sendFeedbackFeature],
});
