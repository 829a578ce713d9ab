export * from "#workspace/tabs/contracts.ts";
export * from "#workspace/tabs/declaring/contracts.ts";
