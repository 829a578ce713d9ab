import { getMessageChannel } from "./contracts.ts";

/** A window's message for the windows: main passes it on to all of them. */
export const __messagingBrokerChannel = getMessageChannel<{
  readonly channelId: string;
  readonly message: unknown;
}>("broker-channel");
