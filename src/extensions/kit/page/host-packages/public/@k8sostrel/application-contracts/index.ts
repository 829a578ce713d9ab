export type { Runnable as RunnableImmediate } from "#core/application/contracts.ts";
export { anytimeAfterApplicationIsLoadedInjectionToken } from "#core/application/instants/contracts.ts";
