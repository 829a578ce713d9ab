/*
 * Reads where an ingress leads traffic, from both the current form of the spec and the older one
 * with its default backend elsewhere. Rules are turned into routes, one for each path, and the
 * texts for display are made from those routes. The default backend is read separately and isn't
 * among the routes. Addresses come from the status and are missing until a load balancer is
 * reported.
 */
import type {
  IngressBackend,
  IngressRule,
  IngressSpec,
  IngressStatus,
} from "kubernetes-types/networking/v1.d.ts";
import { isDefined } from "#core/utilities/values/defined.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { declareNamespacedKind } from "../declare-kind.ts";

type OldBackend = { readonly serviceName?: string; readonly servicePort?: number | string };

/** Older API versions have their default backend elsewhere. */
type Spec = IngressSpec & { readonly backend?: OldBackend };

/** Where a path leads. */
export type IngressRoute = {
  readonly pathname: string;
  readonly url: string;
  /** Whether a browser can open the URL. That of a rule for many hosts is none. */
  readonly displayAsLink: boolean;
  /** With its port: "web:80" */
  readonly service: string;
  readonly serviceName: string | undefined;
};

export class Ingress extends KubeObject<Spec, IngressStatus> {
  static readonly kind = "Ingress";
  static readonly namespaced = true;
  static readonly apiBase = "/apis/networking.k8s.io/v1/ingresses";

  getRules(): readonly IngressRule[] {
    return this.spec.rules ?? [];
  }

  getRoutesOfRule({ host = "*", http }: IngressRule): readonly IngressRoute[] {
    // Compares hosts as plain text: a wildcard entry under TLS secures a rule with that same
    // wildcard, not one with a host that it covers.
    const isSecured = this.spec.tls?.some(({ hosts = [] }) => hosts.includes(host));

    return (http?.paths ?? []).map(({ path: pathname = "/", backend }) => ({
      pathname,
      url: `${isSecured ? "https" : "http"}://${host}${pathname}`,
      displayAsLink: !host.includes("*"),
      service: toServiceText(backend),
      serviceName: backend.service?.name,
    }));
  }

  getRouteTargets(): readonly IngressRoute[] {
    return this.getRules().flatMap((rule) => this.getRoutesOfRule(rule));
  }

  getRoutes(): readonly string[] {
    return this.getRouteTargets().map(({ url, service }) => `${url} ⇢ ${service}`);
  }

  /** What answers where no rule fits. */
  getServiceNamePort(): Required<OldBackend> | undefined {
    const { defaultBackend, backend } = this.spec;
    const { name, port } = defaultBackend?.service ?? {};
    // Name and port each fall back to the older form by themselves. A port's number goes before
    // its name, and without both a service and a port there is no answer.
    const serviceName = name ?? backend?.serviceName;
    const servicePort = port?.number ?? port?.name ?? backend?.servicePort;

    return serviceName && servicePort ? { serviceName, servicePort } : undefined;
  }

  getHosts(): readonly string[] {
    return this.getRules()
      .map(({ host }) => host)
      .filter(isDefined);
  }

  getPorts(): string {
    const { defaultBackend, backend, tls = [] } = this.spec;
    const rules = this.getRules();
    const ownPort = defaultBackend?.service?.port?.number ?? Number(backend?.servicePort);
    // The default backend's port counts only without rules; with rules it is 80 as soon as one has
    // an HTTP part. One such rule and one TLS entry give "80, 443".
    const port = rules.length === 0 ? ownPort : rules.some(({ http }) => http) && 80;

    // Drops false as well as the NaN that Number makes of a missing port, so neither shows up in
    // the text.
    return [port, tls.length > 0 && 443].filter(Boolean).join(", ");
  }

  getLoadBalancers(): readonly string[] {
    // An empty hostname makes way for the IP too, which ?? would not do.
    return (this.status?.loadBalancer?.ingress ?? [])
      .map(({ hostname, ip }) => hostname || ip)
      .filter(isDefined);
  }
}

export const ingressKindBunch = declareNamespacedKind(Ingress);
export const ingressApiInjectionToken = ingressKindBunch.apiInjectionToken;
export const ingressStoreInjectionToken = ingressKindBunch.storeInjectionToken;

/**
 * A backend names either a service or another resource. The first reads "web:80" or "web:http",
 * the second shows the kind and the name, divided by a slash.
 */
const toServiceText = ({ service, resource }: IngressBackend) =>
  service
    ? `${service.name}:${service.port?.number ?? service.port?.name ?? ""}`
    : `${resource?.kind}/${resource?.name}`;
