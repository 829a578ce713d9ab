export * from "#workspace/main-view/contracts.ts";
