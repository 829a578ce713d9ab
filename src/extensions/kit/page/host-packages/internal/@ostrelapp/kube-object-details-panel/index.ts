export * from "#resources/details/contracts.ts";
export * from "#resources/details/items/contracts.ts";
export * from "#resources/details/items/replaceable-views.ts";
export * from "#resources/details/panels/contracts.ts";
