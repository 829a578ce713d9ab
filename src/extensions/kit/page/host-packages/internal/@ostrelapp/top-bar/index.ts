export * from "#workspace/top-bar/contracts.ts";
