import { Service, serviceStoreInjectionToken } from "#kube/kinds/service/service.ts";
import { getKindList } from "#resources/lists/page/kind-list.tsx";

export const serviceBunch = getKindList({
  id: "services",
  kindClass: Service,
  storeInjectionToken: serviceStoreInjectionToken,
  columns: [
    ["Type", 100, (service) => service.getType()],
    ["Cluster IP", 120, (service) => service.getClusterIp()],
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
    ["External IP", 130, (service) => service.getExternalIps()],
    ["Selector", 200, (service) => service.getSelector()],
    ["Status", 90, (service) => service.getStatus()],
  ],
});

export const serviceTableId = serviceBunch.kind;
export const serviceColumnInjectionToken = serviceBunch.contributables.columnInjectionToken;
