export {
  clusterNamespacesInjectionToken,
  clusterNamespacesReactiveInjectionToken,
  type NamespaceSelectionRef,
  selectedNamespacesInjectionToken,
} from "#extensions/kit/page/namespaces.ts";
export {
  selectedNamespacesForFilteringInjectionToken as selectedNamespacesReactiveInjectionToken,
  selectNamespacesForTabInjectionToken as selectNamespacesInjectionToken,
} from "#kube/namespaces/contracts.ts";
