export * from "#workspace/window-root/contracts.ts";
export * from "#workspace/window-root/page/feature.ts";
