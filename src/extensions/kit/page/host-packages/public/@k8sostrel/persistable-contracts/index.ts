export { persistInjectionToken } from "#storage/persisted-state/contracts.ts";
export * from "#storage/persisted-state/persistables/contracts.ts";
