export * from "#catalog/hotbar/contracts.ts";
export * from "#catalog/hotbar/declaring/contracts.ts";
