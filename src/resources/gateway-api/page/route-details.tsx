/*
 * Builds the details of the five kinds of route with one shared function, so that they have the
 * same rows and sections. The status row sums up what the gateways report, the conditions row
 * spells it out per parent, and the Gateways section lists the parents that the spec asks for. The
 * last two come from different places: a parent in the spec may have no status yet.
 */
import type { DeclaredKind } from "#kube/kinds/declare-kind.ts";
import { formatReference, type GatewayReference } from "#kube/kinds/gateway-api/references.ts";
import {
  grpcRoutesKindBunch,
  httpRoutesKindBunch,
  type Route,
  tcpRoutesKindBunch,
  tlsRoutesKindBunch,
  udpRoutesKindBunch,
} from "#kube/kinds/gateway-api/routes.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { DetailItemTable } from "#resources/details/page/detail-item-table.tsx";
import { getKindDetails } from "#resources/details/page/kind-details.tsx";
import { toConditions, toLines } from "#resources/details/page/values.tsx";
import { StatusText } from "#resources/lists/page/status-text.tsx";
import { NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";
import { toGateway, toReferenceLink } from "./reference-link.tsx";
import { RouteRules } from "./route-rules.tsx";
import { getRouteStatus } from "./statuses.ts";

/**
 * The index is kept because a route may name the same gateway twice, for example for two of its
 * sections, which namespace and name alone can't tell apart.
 */
type Parent = GatewayReference & { readonly index: number; readonly namespace: string };

/** Whose traffic the route takes. */
export const RouteParentRefsDetailItem = ({ object, ...tab }: DetailsProps<Route>) => {
  // The namespace is settled once here, falling back to that of the route, so that the row id, the
  // link and the Namespace column agree. The first parent "web" of a route in "shop" gets the row
  // id "shop/web/0".
  const parents = object.getParentRefs().map(
    (parent, index): Parent => ({
      ...parent,
      index,
      namespace: parent.namespace ?? object.getNs() ?? "",
    }),
  );

  return parents.length === 0 ? (
    <NoItemsDetailItem>No parent refs</NoItemsDetailItem>
  ) : (
    <DetailItemTable
      items={parents}
      getRowId={({ namespace, name, index }) => `${namespace}/${name}/${index}`}
      primaryColumnId="name"
      columns={[
        {
          id: "name",
          header: "Name",
          size: 150,
          getSortValue: ({ name }) => name,
          // Sorting uses the bare name above, while the cell is a link. A parent without a kind is
          // taken for a Gateway; one that names another kind links to that.
          renderValue: (parent) => toReferenceLink(parent, toGateway, parent.namespace, tab),
        },
        {
          id: "namespace",
          header: "Namespace",
          size: 150,
          renderValue: ({ namespace }) => namespace,
        },
        {
          id: "section",
          header: "Section",
          size: 120,
          renderValue: ({ sectionName }) => sectionName ?? "-",
        },
        { id: "port", header: "Port", size: 80, renderValue: ({ port }) => String(port ?? "-") },
      ]}
    />
  );
};

/** What each gateway says to the route. */
const getConditions = (route: Route) => {
  // Read from the status, so parents that haven't reported yet don't appear. A single parent needs
  // no heading; with two or more, each block starts with its reference and, if given, its section,
  // joined by a dot.
  const parents = route.getParentStatuses();

  return toLines(
    parents.map(({ parentRef, conditions }) => (
      <>
        {parents.length > 1 &&
          [formatReference(parentRef, route.getNs()), parentRef.sectionName]
            .filter(Boolean)
            .join(" · ")}
        {toConditions(conditions)}
      </>
    )),
  );
};

/**
 * Asks only for the kindClass, which lets the bunches of all five route kinds be passed in.
 */
const getRouteDetails = (routes: Pick<DeclaredKind<Route>, "kindClass">) =>
  getKindDetails(routes, {
    firstRows: [
      ["Status", ({ object }) => <StatusText status={getRouteStatus(object)} />],
      ["Hostnames", ({ object }) => toLines(object.getHostnames())],
      ["Conditions", ({ object }) => getConditions(object)],
    ],
    sections: [
      { title: "Rules", orderNumber: 10, Component: RouteRules },
      { title: "Gateways", orderNumber: 20, Component: RouteParentRefsDetailItem },
    ],
  });

export const httpRouteDetailsInjectable = getRouteDetails(httpRoutesKindBunch);
export const grpcRouteDetailsInjectable = getRouteDetails(grpcRoutesKindBunch);
/**
 * The TLS, TCP and UDP routes share the same Rules section as the others, but RouteRules shows
 * only backends for them.
 */
export const tlsRouteDetailsInjectable = getRouteDetails(tlsRoutesKindBunch);
export const tcpRouteDetailsInjectable = getRouteDetails(tcpRoutesKindBunch);
export const udpRouteDetailsInjectable = getRouteDetails(udpRoutesKindBunch);
