export * from "#core/desktop-operations/contracts.ts";
