export { runKubectlInjectionToken } from "#storage/child-processes/contracts.ts";
