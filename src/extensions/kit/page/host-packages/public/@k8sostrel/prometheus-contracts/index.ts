export * from "#metrics/resource-metrics/contracts.ts";
