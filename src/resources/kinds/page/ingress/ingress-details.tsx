/*
 * Shows an ingress with its load balancers, class, default backend, TLS entries and routes. Names
 * of classes and secrets go through `toLink`, and each route becomes a table row that pairs a URL
 * with its backend.
 */
import { Ingress, type IngressRoute } from "#kube/kinds/ingress/ingress.ts";
import { DetailItemTable } from "#resources/details/page/detail-item-table.tsx";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toLines, toLink } from "#resources/details/page/values.tsx";
import { BrowserLink } from "#ui/components/links/links.tsx";

const columns = [
  {
    id: "url",
    header: "Link",
    // The star stands for every host.
    renderValue: ({ url }: IngressRoute) =>
      url.includes("*") ? url : <BrowserLink to={url}>{url}</BrowserLink>,
  },
  { id: "service", header: "Backend", renderValue: ({ service }: IngressRoute) => service },
];

export const ingressDetailsInjectable = getKindDetails(Ingress, {
  firstRows: [["Load Balancer", ({ object }) => object.getLoadBalancers()]],
  rows: [
    [
      "Class",
      ({ object, ...tab }) =>
        toLink("networking.k8s.io/v1", "IngressClass", object.spec.ingressClassName, tab),
    ],
    [
      "Default Backend",
      ({ object }) => {
        // Without a default backend the name is undefined, and so is the value of the row. With
        // one it reads like "web:80".
        const { serviceName, servicePort } = object.getServiceNamePort() ?? {};

        return serviceName && `${serviceName}:${servicePort}`;
      },
    ],
    [
      "TLS",
      ({ object, ...tab }) =>
        toLines(
          object.spec.tls?.map(({ hosts = [], secretName }) => (
            <>
              {hosts.join(", ")} {toLink("v1", "Secret", secretName, tab, object.getNs())}
            </>
          )),
        ),
    ],
  ],
  sections: [
    {
      title: "Rules",
      orderNumber: 10,
      // An ingress may consist of a default backend alone; the section is left out then.
      isVisible: (ingress) => ingress.getRules().length > 0,
      // The row id holds the service too, since the same URL may occur with different backends.
      Component: ({ object }) => (
        <DetailItemTable
          items={object.getRouteTargets()}
          columns={columns}
          getRowId={({ url, service }) => `${url} ${service}`}
          primaryColumnId="url"
        />
      ),
    },
  ],
});
