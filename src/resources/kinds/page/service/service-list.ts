/*
 * Defines the list of services and exports the parts of the resulting bunch under names of their
 * own. The columns follow the order type, addresses, ports, status, age and selector, where status
 * and age come from shared column helpers.
 */
import { type Service, serviceKindBunch } from "#kube/kinds/service/service.ts";
import { ageColumn } from "#resources/lists/page/common-columns.tsx";
import { getKindList } from "#resources/lists/page/kind-list.tsx";
import { getStatusColumn } from "#resources/lists/page/status-text.tsx";

/**
 * Ports are written as port, optional node port and protocol: port 80 with node port 30080 gives
 * "80:30080/TCP", and without one "80/TCP". TCP stands in for a missing protocol, which is the
 * Kubernetes default.
 */
export const serviceBunch = getKindList(serviceKindBunch, {
  columns: [
    ["Type", 100, (service) => service.getType()],
    ["Cluster IP", 120, (service) => service.getClusterIp()],
    // As kubectl has it, with the name that a service only stands for.
    ["External IP", 120, (service) => service.spec.externalName ?? service.getExternalIps()],
    [
      "Ports",
      140,
      (service) =>
        service
          .getPorts()
          .map(
            ({ port, nodePort, protocol = "TCP" }) =>
              `${port}${nodePort ? `:${nodePort}` : ""}/${protocol}`,
          ),
    ],
    getStatusColumn((service: Service) => service.getStatus(), { size: 90 }),
    ageColumn,
    ["Selector", 140, (service) => service.getSelector()],
  ],
});

/**
 * The table id and the table kind are two names for one value.
 */
export const {
  kind: serviceTableId,
  kind: servicesTableKind,
  columnInjectionToken: serviceColumnInjectionToken,
  showTabBunch: showServicesTabBunch,
  showTabInjectionToken: showServicesTabInjectionToken,
  navigationTargetKind: servicesNavigationTargetKind,
  navigateToInjectionToken: navigateToServicesInjectionToken,
} = serviceBunch;
