import { getMessageChannel } from "#core/messaging/contracts.ts";

// Every window tells when its page loses the network, and when the network is back.

export const networkOfflineChannel = getMessageChannel("network-offline");
export const networkOnlineChannel = getMessageChannel("network-online");
