export * from "#resources/overview/contracts.ts";
