export { runCliCommandInjectionToken } from "#storage/child-processes/contracts.ts";
