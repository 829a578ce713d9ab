export * from "#core/ai-engine/contracts.ts";
