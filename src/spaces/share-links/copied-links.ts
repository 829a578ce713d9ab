import { getMessageChannel } from "#core/messaging/contracts.ts";

/** Asks the window that the user is in to put a link into the clipboard, which main can't reach. */
export const copyLinkChannel = getMessageChannel<string>("copy-shared-link");
