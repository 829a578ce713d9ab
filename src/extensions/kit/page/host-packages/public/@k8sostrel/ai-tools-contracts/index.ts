export * from "#workspace/ai-tools/contracts.ts";
export * from "#workspace/ai-tools/declaring/contracts.ts";
