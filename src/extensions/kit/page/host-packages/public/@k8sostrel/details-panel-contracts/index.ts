export * from "#resources/details/panels/contracts.ts";
export * from "#resources/details/sections/contracts.ts";
