export * from "#catalog/clusters/contracts.ts";
export * from "#kube/clusters/appearance/contracts.ts";
export * from "#kube/clusters/connecting/contracts.ts";
export * from "#kube/clusters/page/contracts.ts";
export * from "#kube/clusters/records/contracts.ts";
export {
  clusterRecordInjectionToken as clusterInjectionToken,
  clusterRecordStatusInjectionToken as clusterConnectionStatusInjectionToken,
  clusterRecordsInjectionToken as clustersInjectionToken,
} from "#kube/clusters/records/contracts.ts";
