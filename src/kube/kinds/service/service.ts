/*
 * Defines the Service kind and works out what is shown of it: addresses, ports, type and status.
 * The status follows from the type and the external addresses, which in turn come from the load
 * balancer or the spec. A separate function turns one port into text.
 */
import type {
  LoadBalancerStatus,
  ServicePort,
  ServiceSpec,
  ServiceStatus,
} from "kubernetes-types/core/v1.d.ts";
import { isDefined } from "#core/utilities/values/defined.ts";
import { KubeObject, stringifyLabels } from "#kube/api/kube-object.ts";
import { declareNamespacedKind } from "../declare-kind.ts";

export class Service extends KubeObject<ServiceSpec, ServiceStatus> {
  static readonly kind = "Service";
  static readonly namespaced = true;
  static readonly apiBase = "/api/v1/services";

  getClusterIp(): string | undefined {
    return this.spec.clusterIP;
  }

  getClusterIps(): readonly string[] {
    return this.spec.clusterIPs ?? [];
  }

  /** Those of its load balancer, where it has one. */
  getExternalIps(): readonly string[] {
    const { ingress } = this.getLoadBalancer() ?? {};

    // An `ip` that is missing or empty gives way to the hostname, and entries with neither are
    // dropped. The IPs of the spec count only if there is no ingress list at all, since `??` keeps
    // an empty one.
    return (
      ingress?.map(({ ip, hostname }) => ip || hostname).filter(isDefined) ??
      this.spec.externalIPs ??
      []
    );
  }

  /**
   * An empty type also becomes "-", which isActive then treats like any type other than
   * "LoadBalancer".
   */
  getType(): string {
    return this.spec.type || "-";
  }

  getSelector(): readonly string[] {
    return stringifyLabels(this.spec.selector);
  }

  getPorts(): readonly ServicePort[] {
    return this.spec.ports ?? [];
  }

  getLoadBalancer(): LoadBalancerStatus | undefined {
    return this.status?.loadBalancer;
  }

  /** Whether it can be reached, which a load balancer can't at first. */
  isActive(): boolean {
    // A load balancer without an ingress list is active too if the spec names external IPs.
    return this.getType() !== "LoadBalancer" || this.getExternalIps().length > 0;
  }

  getStatus(): "Active" | "Pending" {
    return this.isActive() ? "Active" : "Pending";
  }

  getIpFamilies(): readonly string[] {
    return this.spec.ipFamilies ?? [];
  }

  getIpFamilyPolicy(): string {
    return this.spec.ipFamilyPolicy ?? "";
  }
}

export const serviceKindBunch = declareNamespacedKind(Service);
export const serviceApiInjectionToken = serviceKindBunch.apiInjectionToken;
export const serviceStoreInjectionToken = serviceKindBunch.storeInjectionToken;
export const servicesInjectionToken = serviceKindBunch.consumables.resourcesInjectionToken;
export const isService = serviceKindBunch.isOfKind;

/** "80:8080/TCP" */
export const formatServicePort = ({
  port,
  targetPort,
  nodePort,
  protocol,
}: ServicePort): string => {
  // The node port wins over the target port, which is shown only if it differs from the port. Port
  // 80 with target 8080 and node port 30080 over TCP gives "80:30080/TCP", and with target 80 and
  // no node port "80/TCP".
  const target = nodePort || (targetPort !== port && targetPort);

  return `${port}${target ? `:${target}` : ""}${protocol ? `/${protocol}` : ""}`;
};
