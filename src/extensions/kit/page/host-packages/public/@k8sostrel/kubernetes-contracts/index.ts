export * from "#kube/kind-registry/contracts.ts";
