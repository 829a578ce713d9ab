import type { Ingress } from "#kube/kinds/ingress/ingress.ts";
import type { Service } from "#kube/kinds/service/service.ts";

/** An address at which an application is reached, and what provides it. */
export type UrlEndpoint = { readonly resource: Ingress | Service; readonly url: string };

const getUrls = (service: Service, hosts: readonly string[]): readonly UrlEndpoint[] =>
  hosts.flatMap((host) =>
    service
      .getPorts()
      .filter(({ protocol = "TCP" }) => protocol === "TCP")
      .map(({ port, name }) => {
        const scheme = port === 443 || name === "https" ? "https" : "http";

        return { resource: service, url: `${scheme}://${host}:${port}` };
      }),
  );

/** The addresses of an application that other pods use. */
export const getInternalUrlEndpoints = ({
  services,
}: {
  readonly services: readonly Service[];
}): readonly UrlEndpoint[] =>
  services.flatMap((service) => getUrls(service, [`${service.getName()}.${service.getNs()}`]));

/** The addresses of an application that are reached from outside the cluster. */
export const getExposedUrlEndpoints = ({
  ingresses,
  services,
}: {
  readonly ingresses: readonly Ingress[];
  readonly services: readonly Service[];
}): readonly UrlEndpoint[] => [
  ...ingresses.flatMap((ingress) =>
    ingress.getRouteTargets().map(({ url }) => ({ resource: ingress, url })),
  ),
  ...services.flatMap((service) => getUrls(service, service.getExternalIps())),
];
