import { getRequestChannel } from "#core/messaging/contracts.ts";

/** Asks the user for feedback, in the application window. */
export const sendFeedbackRequestedChannel = getRequestChannel("send-feedback-requested");
