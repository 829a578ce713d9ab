export { anytimeAfterApplicationIsLoadedInjectionToken } from "#core/application/instants/contracts.ts";
