export { kubeResourceNameInjectionToken } from "#kube/kind-registry/display-names/contracts.ts";
export * from "#resources/tabs/contracts.ts";
export * from "#resources/tabs/navigation/contracts.ts";
