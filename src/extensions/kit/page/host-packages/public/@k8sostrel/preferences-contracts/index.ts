export * from "#workspace/preferences/contracts.ts";
