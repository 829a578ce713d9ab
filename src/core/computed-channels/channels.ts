import { type ComputedChannelArgument, getMessageChannel } from "#core/messaging/contracts.ts";

/** Brings the values to all processes, whoever follows them. */
export const computedChannelValueReceiverChannel = getMessageChannel<{
  readonly channelId: string;
  readonly argument: ComputedChannelArgument;
  readonly observed: unknown;
}>("computed-channel-value-receiver-channel");

/** Sent by every process once it has loaded, and with it what it provides. */
export const computedChannelProvidersStartedChannel = getMessageChannel(
  "computed-channel-providers-started",
);
