export * from "#catalog/navigator-items/contracts.ts";
export * from "#catalog/navigator-items/declaring/contracts.ts";
export * from "#catalog/navigator-items/page/contracts.ts";
