export * from "#kube/clusters/records/contracts.ts";
