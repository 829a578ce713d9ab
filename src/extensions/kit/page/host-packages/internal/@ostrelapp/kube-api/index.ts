export * from "#kube/api/contracts.ts";
export * from "#kube/api/create-kube-object-class.ts";
export * from "#kube/api/json-api.ts";
export * from "#kube/api/kube-api.ts";
export * from "#kube/api/kube-json-api.ts";
export * from "#kube/api/kube-object.ts";
export * from "#kube/api/kube-status.ts";
export {
  apiKubeDeleteInjectionToken,
  apiKubeGetInjectionToken,
  apiKubePatchInjectionToken,
  apiKubePostInjectionToken,
  createKubeApiForClusterInjectionToken,
  createKubeApiForConnectionInjectionToken,
  hostHeaderBaseForInternalApisInjectionToken,
  type KubeConnection,
  kubeJsonApiInjectionToken,
  ostrelProxyCertificateChannel,
  ostrelProxyCertificateInjectionToken,
  serverAddressForInternalApisInjectionToken,
} from "#kube/internal-proxy/contracts.ts";
export * from "#kube/kinds/api-classes.ts";
export { customResourceDefinitionApisInjectionToken } from "#kube/kinds/custom-resource-definition/custom-resource-apis.ts";
export * from "#kube/stores/api-manager.ts";
export * from "#kube/stores/base-store.ts";
export * from "#kube/stores/contracts.ts";
export * from "#kube/stores/custom-resource-stores.ts";
export * from "#kube/stores/namespaced-store.ts";
export * from "#kube/stores/non-namespaced-store.ts";
