export * from "#resources/details/contracts.ts";
export * from "#resources/details/items/contracts.ts";
export * from "#resources/details/items/replaceable-views.ts";
export * from "#resources/details/panels/contracts.ts";
export {
  namespaceLimitRangesForInjectionToken,
  namespaceLimitRangesInjectionToken,
  namespaceQuotasForInjectionToken,
  namespaceQuotasInjectionToken,
} from "#resources/kinds/page/namespace/limits-of-namespace.tsx";
export {
  endpointSlicesByServiceInjectionToken,
  endpointsByServiceForInjectionToken,
  endpointsByServiceInjectionToken,
} from "#resources/kinds/page/service/behind-service.tsx";
export { storageClassPersistentVolumesInjectionToken } from "#resources/kinds/page/storage-class/storage-class-details.tsx";
