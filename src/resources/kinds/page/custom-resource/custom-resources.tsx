/*
 * Shows the list for a resource path that follows the pattern of an API group and a plural name.
 * The page is registered as a fallback, and its check decides from the path and the state of the
 * cluster whether it applies. Inside the cluster page a spinner stands in until the store of the
 * kind is there; then the path is split into group and name, which select the store and the
 * table's contents.
 */
import { computed } from "mobx";
import { observer } from "mobx-react";
import { Suspense } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable } from "#core/container/injectable.ts";
import {
  clusterIsReadyInjectionToken,
  clusterKnownResourcesInjectionToken,
} from "#kube/clusters/contracts.ts";
import { Centred } from "#resources/lists/page/centred.tsx";
import { ClusterPage } from "#resources/lists/page/cluster-page.tsx";
import { KubeObjectListLayoutV2 } from "#resources/lists/page/kube-object-list-layout.tsx";
import {
  type KubernetesResourcePageProps,
  kubernetesResourceFallbackComponentInjectionToken,
} from "#resources/tabs/contracts.ts";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { showCreateResourceTabInjectionToken } from "#workspace/create-resource/contracts.ts";
import { customResourceStoreInjectable, customResourcesTableId } from "./custom-resource-list.tsx";

/** "/apis/cert-manager.io/certificates" */
const pathPattern = /^\/apis\/([^/]+)\/([^/]+)$/;

const CustomResourceList = observer(
  ({ clusterId, tabId, resource }: KubernetesResourcePageProps) => {
    // For "/apis/cert-manager.io/certificates" the group is "cert-manager.io" and the name
    // "certificates". The check of the page uses the same pattern.
    const [, group = "", name = ""] = pathPattern.exec(resource) ?? [];
    const param = { clusterId, tabId, group, name };
    const { api } = useInject(customResourceStoreInjectable, param);
    const showCreateResourceTab = useInject(showCreateResourceTabInjectionToken, clusterId);

    return (
      <KubeObjectListLayoutV2
        tableId={customResourcesTableId}
        param={param}
        addRemoveButtons={{
          addTooltip: `Create new ${api.kind}`,
          // Opens the new tab with a skeleton in which version and kind are already filled in from
          // the API, leaving name and spec to the user.
          onAdd: () =>
            showCreateResourceTab({
              text: `apiVersion: ${api.apiVersionWithGroup}\nkind: ${api.kind}\nmetadata:\n  name: \nspec: {}\n`,
            }),
        }}
      />
    );
  },
);

/**
 * Kept apart from the list because the list itself waits for the store, and the boundary that
 * shows the spinner has to be above the component that waits.
 */
const CustomResources = (page: KubernetesResourcePageProps) => (
  <ClusterPage {...page}>
    <Suspense
      fallback={
        <Centred>
          <Spinner $size="xl" />
        </Centred>
      }
    >
      {/* A tab may go from one kind to another. */}
      <CustomResourceList key={page.resource} {...page} />
    </Suspense>
  </ClusterPage>
);

/** Lists the objects of all that a cluster serves and that has no page of its own. */
export const customResourcesPageInjectable = getInjectable({
  id: "custom-resources-page",
  injectionToken: kubernetesResourceFallbackComponentInjectionToken,
  instantiate: (di) => ({
    orderNumber: 100,
    Component: CustomResources,
    isEnabled: ({ clusterId, resource }: KubernetesResourcePageProps) => {
      const isReady = di.inject(clusterIsReadyInjectionToken, clusterId);
      const known = di.inject(clusterKnownResourcesInjectionToken, clusterId);

      // What a cluster serves cannot be judged before it is ready, so until then any path of the
      // right form is accepted. Once it is ready, the path must be among the known resources.
      // Being computed, the answer changes along with the cluster's state.
      return computed(() => pathPattern.test(resource) && (!isReady.get() || known.has(resource)));
    },
  }),
});
