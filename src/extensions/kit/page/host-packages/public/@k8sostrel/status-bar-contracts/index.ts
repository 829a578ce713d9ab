export * from "#workspace/status-bar/contracts.ts";
