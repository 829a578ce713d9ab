export * from "#core/computed-channels/contracts.ts";
export * from "#core/messaging/contracts.ts";
export * from "#shell/window-messaging/contracts.ts";
