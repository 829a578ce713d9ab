export * from "#storage/persisted-state/contracts.ts";
