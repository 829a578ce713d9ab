export * from "#spaces/catalog/contracts.ts";
