/*
 * Finds the resource quotas and limit ranges of a namespace and shows them as two sections of its
 * details. Each kind has an index that looks up its store by namespace. A section injects its
 * index for the cluster of the tab, reads the computed result and renders a linked title and the
 * content for each object found.
 */
import type { IComputedValue } from "mobx";
import { observer } from "mobx-react";
import type { ComponentType } from "react";
import { useInject } from "#core/container/components/use-inject.ts";
import type { InjectionToken } from "#core/container/injection-token.ts";
import type { KubeObject } from "#kube/api/kube-object.ts";
import { declareIndex } from "#kube/kinds/declare-index.ts";
import { limitRangeStoreInjectionToken } from "#kube/kinds/limit-range/limit-range.ts";
import { resourceQuotaStoreInjectionToken } from "#kube/kinds/resource-quota/resource-quota.ts";
import type { StoreParameter } from "#kube/stores/contracts.ts";
import { getItemsByNamespace } from "#kube/stores/store-index.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { KubeObjectDetailsLink } from "#resources/details/page/links.tsx";
import { LimitsTable } from "#resources/kinds/page/limit-range/limits-table.tsx";
import { QuotaUsage } from "#resources/kinds/page/resource-quota/quota-usage.tsx";
import { DrawerSubTitle, NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";

export const namespaceQuotas = declareIndex({
  id: "namespace-quotas",
  names: ["namespace"],
  stores: [resourceQuotaStoreInjectionToken],
  // The stores arrive in the order of the stores array above, here just one.
  find: ([quotas], { namespace }) => getItemsByNamespace(quotas, namespace),
});

export const namespaceQuotasInjectionToken = namespaceQuotas.injectionToken;
export const namespaceQuotasForInjectionToken = namespaceQuotas.forInjectionToken;

export const namespaceLimitRanges = declareIndex({
  id: "namespace-limit-ranges",
  names: ["namespace"],
  stores: [limitRangeStoreInjectionToken],
  find: ([limitRanges], { namespace }) => getItemsByNamespace(limitRanges, namespace),
});

export const namespaceLimitRangesInjectionToken = namespaceLimitRanges.injectionToken;
export const namespaceLimitRangesForInjectionToken = namespaceLimitRanges.forInjectionToken;

/**
 * The part of an index that a section needs. Its type parameter ties what the index finds to what
 * the content component can render.
 */
type Index<Limits> = {
  readonly forInjectionToken: InjectionToken<
    Promise<(names: { readonly namespace: string }) => IComputedValue<readonly Limits[]>>,
    StoreParameter
  >;
};

/**
 * Builds one section. Sections differ only in title, order, index and content, so another kind of
 * limit takes just an index and a component.
 */
const getSection = <Limits extends KubeObject>(
  title: string,
  orderNumber: number,
  index: Index<Limits>,
  Content: ComponentType<{ readonly object: Limits }>,
) => ({
  title,
  orderNumber,
  Component: observer(({ object, ...tab }: DetailsProps) => {
    // The index is injected per cluster, so the same namespace name in another cluster isn't mixed
    // in.
    const find = useInject(index.forInjectionToken, { clusterId: tab.clusterId });
    // The object shown is the namespace itself, so its name is the key, not its own namespace.
    // Reading the computed value inside the observer is what renders the section again when the
    // result changes.
    const found = find({ namespace: object.getName() }).get();

    return found.length === 0 ? (
      <NoItemsDetailItem>None</NoItemsDetailItem>
    ) : (
      found.map((limits) => (
        <div key={limits.getId()}>
          <DrawerSubTitle>
            <KubeObjectDetailsLink object={limits} {...tab} />
          </DrawerSubTitle>
          <Content object={limits} />
        </div>
      ))
    );
  }),
});

/** The sections about what may be taken of the cluster in a namespace. */
export const limitsSections = [
  getSection("Resource Quotas", 10, namespaceQuotas, QuotaUsage),
  getSection("Limit Ranges", 20, namespaceLimitRanges, LimitsTable),
];
