export * from "#account/platform/contracts.ts";
export * from "#account/platform-errors/contracts.ts";
