export * from "#core/application/contracts.ts";
export * from "#core/lifecycle/feature.ts";
