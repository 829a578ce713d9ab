export * from "#assistant/chat/contracts.ts";
