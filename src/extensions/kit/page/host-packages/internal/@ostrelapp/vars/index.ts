export * from "#core/platform/contracts.ts";
