export * from "#core/ask-ai/contracts.ts";
export * from "#core/ask-ai-functions/contracts.ts";
export * from "#core/ask-ai-templates/contracts.ts";
