export * from "#assistant/providers/contracts.ts";
