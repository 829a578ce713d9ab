export * from "#resources/dynamic-resources/contracts.ts";
