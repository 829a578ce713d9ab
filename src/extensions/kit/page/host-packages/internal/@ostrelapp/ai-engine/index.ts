export * from "#assistant/engine/contracts.ts";
