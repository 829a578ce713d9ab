export * from "#core/ai-chat/contracts.ts";
