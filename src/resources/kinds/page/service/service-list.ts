import { Service, serviceStoreInjectionToken } from "#kube/kinds/service/service.ts";
import { servicesTableKind } from "#resources/kinds/table-kinds.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";

export const serviceBunch = getKindList({
  id: servicesTableKind,
  kindClass: Service,
  storeInjectionToken: serviceStoreInjectionToken,
  columns: [
    ["Type", 110, (service) => service.getType()],
    ["Cluster IP", 120, (service) => service.getClusterIp()],
    ["External IP", 120, (service) => service.getExternalIps()],
    [
      "Ports",
      160,
      (service) =>
        service
          .getPorts()
          .map(
            ({ port, nodePort, protocol }) =>
              `${port}${nodePort ? `:${nodePort}` : ""}/${protocol}`,
          ),
    ],
    ["Selector", 180, (service) => service.getSelector()],
    getStatusColumn((service: Service) => service.getStatus(), { size: 90 }),
  ],
});

export const serviceTableId = serviceBunch.kind;
export const serviceColumnInjectionToken = serviceBunch.contributables.columnInjectionToken;
