import { getMessageChannel } from "#core/messaging/contracts.ts";

/** Has the application window ask the user for feedback. */
export const sendFeedbackRequestedChannel = getMessageChannel("send-feedback-requested");
