export * from "#workspace/navigation/contracts.ts";
