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
