export * from "#core/desktop-operations/contracts.ts";
export * from "#core/desktop-operations/page/contracts.ts";
