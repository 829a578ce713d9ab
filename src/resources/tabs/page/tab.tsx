import { getInjectable } from "#core/container/injectable.ts";
import { clusterDisplayNameInjectionToken } from "#kube/clusters/appearance/contracts.ts";
import { LayersIcon } from "#ui/components/icons/named-icons.tsx";
import { mainViewItemInjectionToken } from "#workspace/main-view/contracts.ts";
import {
  kubernetesResourceKindTabDataReactiveInjectionToken,
  kubernetesResourceKindTabType,
} from "../contracts.ts";
import { MainContentForKubeTab } from "./tab-content.tsx";

/** "Deployments" of "/apis/apps/deployments" */
const getTitle = (resource: string) => {
  const name = resource.split("/").at(-1) ?? "";

  return name.charAt(0).toUpperCase() + name.slice(1);
};

export const kubernetesResourceTabInjectable = getInjectable({
  id: "kubernetes-resource-tab",
  injectionToken: mainViewItemInjectionToken,
  instantiate: (di) => ({
    type: kubernetesResourceKindTabType,
    title: "Cluster",
    icon: () => <LayersIcon $size="m" />,
    content: ({ tabId }: { readonly tabId: string }) => (
      <MainContentForKubeTab tabId={tabId} $height="full" />
    ),
    getCurrentTitle: (tabId: string) => {
      const data = di.inject(kubernetesResourceKindTabDataReactiveInjectionToken, tabId).get();
      const cluster = data && di.inject(clusterDisplayNameInjectionToken, data.clusterId).get();

      return data && [getTitle(data.resource), cluster].filter(Boolean).join(" · ");
    },
  }),
});
