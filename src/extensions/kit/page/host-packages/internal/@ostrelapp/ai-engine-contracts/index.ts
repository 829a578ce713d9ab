export * from "#core/ai-engine/contracts.ts";
export * from "#core/ai-engine/errors/contracts.ts";
export * from "#core/ai-engine/messages/contracts.ts";
