import type { IComputedValue } from "mobx";
import { observer } from "mobx-react";
import { Suspense } from "react";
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

export const namespaceQuotas = declareIndex({
  id: "namespace-quotas",
  names: ["namespace"],
  stores: [resourceQuotaStoreInjectionToken],
  find: ([quotas], { namespace }) => getItemsByNamespace(quotas, namespace),
});

export const namespaceLimitRanges = declareIndex({
  id: "namespace-limit-ranges",
  names: ["namespace"],
  stores: [limitRangeStoreInjectionToken],
  find: ([limitRanges], { namespace }) => getItemsByNamespace(limitRanges, namespace),
});

type Index = {
  readonly forInjectionToken: InjectionToken<
    Promise<(names: { readonly namespace: string }) => IComputedValue<readonly KubeObject[]>>,
    StoreParameter
  >;
};

const getLinks = (index: Index) => {
  const Links = observer(({ object, ...tab }: DetailsProps) => {
    const find = useInject(index.forInjectionToken, { clusterId: tab.clusterId });
    const found = find({ namespace: object.getName() }).get();

    return found.length === 0
      ? "—"
      : found.map((each) => (
          <div key={each.getId()}>
            <KubeObjectDetailsLink object={each} {...tab} />
          </div>
        ));
  });

  return (props: DetailsProps) => (
    <Suspense>
      <Links {...props} />
    </Suspense>
  );
};

export const QuotasOfNamespace = getLinks(namespaceQuotas);
export const LimitRangesOfNamespace = getLinks(namespaceLimitRanges);
