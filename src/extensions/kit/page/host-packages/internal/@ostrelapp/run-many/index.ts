export * from "#core/run-many/contracts.ts";
export * from "#core/run-many/feature.ts";
