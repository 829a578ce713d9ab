export * from "#core/basics/contracts.ts";
export * from "#core/basics/feature.ts";
