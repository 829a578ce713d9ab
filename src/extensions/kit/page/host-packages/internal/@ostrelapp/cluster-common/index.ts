export * from "#kube/clusters/contracts.ts";
