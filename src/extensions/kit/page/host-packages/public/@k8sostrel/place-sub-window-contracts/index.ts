export * from "#shell/sub-windows/kinds/places/contracts.ts";
