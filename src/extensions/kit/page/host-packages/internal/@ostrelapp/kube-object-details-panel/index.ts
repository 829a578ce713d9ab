export * from "#resources/details/contracts.ts";
export * from "#resources/details/panels/contracts.ts";
