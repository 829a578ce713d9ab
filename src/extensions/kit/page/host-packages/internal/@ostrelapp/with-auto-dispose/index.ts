export * from "#core/graceful-close/contracts.ts";
