export * from "#core/application/contracts.ts";
export { waitUntilApplicationHasLoadedInjectable } from "#core/lifecycle/contracts.ts";
export * from "#core/lifecycle/feature.ts";
export { applicationHasLoadedChannel } from "#core/processes/contracts.ts";
