/*
 * Describes cluster tabs to the main view: icon, title, border colour and content, all looked up
 * by tab id in the tab data. The title is made of the name of the resource and that of the
 * cluster, and the same parts serve the rendered title and the plain text one. If all stored tabs
 * are about one cluster, its name is hidden from sight in the title but stays in the document.
 */
import { computed } from "mobx";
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
import { getNameOfResource } from "#kube/kind-registry/lookups/contracts.ts";
import { CutText } from "#ui/components/texts/cut-text.tsx";
import { Div, Span } from "#ui/elements/elements.ts";
import { mainViewItemInjectionToken } from "#workspace/main-view/contracts.ts";
import {
  kubernetesResourceKindTabDataReactiveInjectionToken,
  kubernetesResourceKindTabType,
} from "../contracts.ts";
import { MainContentForKubeTab } from "./tab-content.tsx";
import { tabDataStoreInjectable } from "./tab-data.ts";

/** Tabs of one cluster are known by its sign. */
const IconOfTab = observer(({ tabId }: { readonly tabId: string }) => {
  const data = useInject(kubernetesResourceKindTabDataReactiveInjectionToken, tabId).get();

  return data && <ClusterIcon clusterId={data.clusterId} $size="m" />;
});

export const getPartsOfTitleInjectable = make("get-parts-of-title-of-kube-tab", (di) => {
  // Gives the resource name and then the cluster name, such as "Deployments" and "prod", without a
  // part that is undefined. The result is undefined as long as the tab has no data. It reads
  // reactive values, so call it while rendering or in a computed to follow changes.
  return (tabId: string) => {
    const data = di.inject(kubernetesResourceKindTabDataReactiveInjectionToken, tabId).get();
    const cluster = data && di.inject(clusterDisplayNameInjectionToken, data.clusterId).get();

    return data && [getNameOfResource(di, data.resource), cluster].filter(isDefined);
  };
});

/** For who hears the screen. */
const unseen = { position: "absolute", clipPath: "inset(50%)" } as const;

/** Whether all tabs are about one cluster, so that its name tells none of them apart. */
export const tabsShareClusterInjectable = make("kube-tabs-share-cluster", (di) => {
  const { reactive } = di.inject(tabDataStoreInjectable);

  // Compares each page with the first: two tabs of "prod" give true, and one more of "dev" gives
  // false. Without pages, or before the store has loaded, it is true as well.
  return computed(() => {
    const pages = [...(reactive.current()?.values() ?? [])];

    return pages.every(({ clusterId }) => clusterId === pages[0]?.clusterId);
  });
});

const TitleOfTab = observer(({ tabId }: { readonly tabId: string }) => {
  // Without data there are no parts, so the title is "Cluster", like the static one of the item
  // below.
  const [name = "Cluster", cluster] = useInject(getPartsOfTitleInjectable)(tabId) ?? [];
  const isShared = useInject(tabsShareClusterInjectable).get();

  // The tooltip names the cluster even when its text is clipped. The hidden part is positioned
  // absolutely, so it takes no room from the name of the resource.
  return (
    <Div
      $flex={{ verticalAlign: "center", gap: "xs" }}
      $width={{ min: "zero" }}
      $tooltip={[name, cluster].filter(Boolean).join(" · ")}
    >
      <IconOfTab tabId={tabId} />
      <Div $flex={{}} $width={{ min: "zero" }}>
        <CutText text={name} $width={{ max: "full" }} $flexChild="fixed" />
        {cluster && (
          <Div $flex={{}} $width={{ min: "zero" }} $style={isShared ? unseen : {}}>
            <Span $style={{ whiteSpace: "pre" }}>{" · "}</Span>
            <CutText text={cluster} />
          </Div>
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
    // Joined with the same separator as the tooltip, so both read "Deployments · prod".
    getCurrentTitle: (tabId: string) => di.inject(getPartsOfTitleInjectable)(tabId)?.join(" · "),
    getCurrentTabBorderColor: (tabId: string) => {
      const data = di.inject(kubernetesResourceKindTabDataReactiveInjectionToken, tabId).get();
      // Undefined for a tab without data; then no colour is looked up.
      const color =
        data && asReactive(di.inject(clusterColorReactiveInjectionToken, data.clusterId));

      // The outer get is for the colour source that may not be there yet, the inner one for its
      // present value. An empty colour counts as none.
      return color?.get()?.get() || undefined;
    },
  }),
});
