export * from "#kube/clusters/records/contracts.ts";
export {
  clusterRecordInjectionToken as clusterInjectionToken,
  clusterRecordStatusInjectionToken as clusterConnectionStatusInjectionToken,
  clusterRecordsInjectionToken as clustersInjectionToken,
} from "#kube/clusters/records/contracts.ts";
