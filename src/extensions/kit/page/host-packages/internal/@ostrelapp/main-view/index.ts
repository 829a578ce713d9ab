export * from "#workspace/main-view/contracts.ts";
export * from "#workspace/main-view/page/feature.ts";
