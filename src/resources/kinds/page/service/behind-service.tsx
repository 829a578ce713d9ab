import { observer } from "mobx-react";
import { useInject } from "#core/container/components/use-inject.ts";
import { declareIndex } from "#kube/kinds/declare-index.ts";
import { endpointSliceStoreInjectionToken } from "#kube/kinds/endpoint-slice/endpoint-slice.ts";
import { podsInNamespaceForInjectionToken } from "#kube/kinds/pod/pod-indexes.ts";
import type { Service } from "#kube/kinds/service/service.ts";
import { byLabels } from "#kube/stores/base-store.ts";
import { getItemsByNamespace } from "#kube/stores/store-index.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { KubeObjectDetailsLink } from "#resources/details/page/links.tsx";
import { PodsTable } from "#resources/details/workloads/page/pods-table.tsx";
import { DrawerItem, NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";

// What answers for a service

export const endpointSlicesByService = declareIndex({
  id: "endpoint-slices-by-service",
  names: ["service", "namespace"],
  stores: [endpointSliceStoreInjectionToken],
  find: ([slices], { service, namespace }) =>
    getItemsByNamespace(slices, namespace).filter(
      byLabels({ "kubernetes.io/service-name": service }),
    ),
});

export const EndpointsOfService = observer(({ object, ...tab }: DetailsProps<Service>) => {
  const { clusterId } = tab;
  const getSlices = useInject(endpointSlicesByService.forInjectionToken, { clusterId });
  const slices = getSlices({ service: object.getName(), namespace: object.getNs() ?? "" }).get();

  return slices.length === 0 ? (
    <NoItemsDetailItem $color="textMuted">No endpoints</NoItemsDetailItem>
  ) : (
    slices.map((slice) => (
      <DrawerItem key={slice.getId()} name={<KubeObjectDetailsLink object={slice} {...tab} />}>
        {slice.toString()}
      </DrawerItem>
    ))
  );
});

export const PodsOfService = observer(({ object, ...tab }: DetailsProps<Service>) => {
  const getPods = useInject(podsInNamespaceForInjectionToken, { clusterId: tab.clusterId });
  const pods = getPods({ namespace: object.getNs() ?? "" }).get();

  return <PodsTable pods={pods.filter(byLabels(object.spec.selector ?? {}))} {...tab} />;
});
