import { observer } from "mobx-react";
import { ClusterIcon } from "#catalog/clusters/page/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { asReactive } from "#core/utilities/reactive/reactive.ts";
import { isDefined } from "#core/utilities/values/defined.ts";
import {
  clusterColorReactiveInjectionToken,
  clusterDisplayNameInjectionToken,
} from "#kube/clusters/appearance/contracts.ts";
import { getKubeResourceName } from "#kube/kind-registry/display-names/contracts.ts";
import { nameOfResourceInjectionToken } from "#kube/kind-registry/lookups/contracts.ts";
import { Div, Span } from "#ui/elements/elements.ts";
import { mainViewItemInjectionToken } from "#workspace/main-view/contracts.ts";
import {
  kubernetesResourceKindTabDataReactiveInjectionToken,
  kubernetesResourceKindTabType,
} from "../contracts.ts";
import { MainContentForKubeTab } from "./tab-content.tsx";

/** Tabs of one cluster are known by its sign. */
const IconOfTab = observer(({ tabId }: { readonly tabId: string }) => {
  const data = useInject(kubernetesResourceKindTabDataReactiveInjectionToken, tabId).get();

  return data && <ClusterIcon clusterId={data.clusterId} $size="m" />;
});

export const getPartsOfTitleInjectable = make("get-parts-of-title-of-kube-tab", (di) => {
  return (tabId: string) => {
    const data = di.inject(kubernetesResourceKindTabDataReactiveInjectionToken, tabId).get();
    const cluster = data && di.inject(clusterDisplayNameInjectionToken, data.clusterId).get();
    const [name = getKubeResourceName(data?.resource ?? "")] = di.injectMany(
      nameOfResourceInjectionToken.for(data?.resource),
    );

    return data && [name, cluster].filter(isDefined);
  };
});

/** Where there is little room, the cluster's name is cut last: a wrong cluster is worse than a wrong list. */
const TitleOfTab = observer(({ tabId }: { readonly tabId: string }) => {
  const [name, cluster] = useInject(getPartsOfTitleInjectable)(tabId) ?? ["Cluster"];

  return (
    <Div
      $flex={{ verticalAlign: "center", gap: "xs" }}
      $width={{ min: "zero" }}
      $tooltip={[name, cluster].filter(Boolean).join(" · ")}
    >
      <IconOfTab tabId={tabId} />
      <Div $flex={{}} $width={{ min: "zero" }}>
        <Span $font={{ textOverflow: "ellipsis" }} $style={{ flexShrink: 1_000 }}>
          {name}
        </Span>
        {cluster && (
          <Span $font={{ textOverflow: "ellipsis" }} $style={{ whiteSpace: "pre" }}>
            {" · "}
            {cluster}
          </Span>
        )}
      </Div>
    </Div>
  );
});

export const kubernetesResourceTabInjectable = getInjectable({
  id: "kubernetes-resource-tab",
  injectionToken: mainViewItemInjectionToken,
  instantiate: (di) => ({
    type: kubernetesResourceKindTabType,
    title: "Cluster",
    icon: IconOfTab,
    Title: TitleOfTab,
    content: ({ tabId }: { readonly tabId: string }) => (
      <MainContentForKubeTab tabId={tabId} $height="full" />
    ),
    getCurrentTitle: (tabId: string) => di.inject(getPartsOfTitleInjectable)(tabId)?.join(" · "),
    getCurrentTabBorderColor: (tabId: string) => {
      const data = di.inject(kubernetesResourceKindTabDataReactiveInjectionToken, tabId).get();
      const color =
        data && asReactive(di.inject(clusterColorReactiveInjectionToken, data.clusterId));

      return color?.get()?.get() || undefined;
    },
  }),
});
