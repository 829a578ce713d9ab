export * from "#dashboards/gitops/contracts.ts";
