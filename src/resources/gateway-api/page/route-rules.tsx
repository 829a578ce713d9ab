/*
 * Shows the rules of a route: what they match, how they change requests and where they send them.
 * RouteRules picks one component for the whole route by its kind: HTTP and gRPC routes get
 * matches, filters, backends and timeouts, the others only backends. Texts are formed by small
 * functions that fill in the defaults of the Gateway API.
 */
import type {
  BackendReference,
  Comparison,
  RouteMatch,
  RouteRule,
} from "#kube/kinds/gateway-api/route-rule.ts";
import type { Route } from "#kube/kinds/gateway-api/routes.ts";
import type { ClusterTab } from "#kube/namespaces/contracts.ts";
import type { DetailsProps } from "#resources/details/items/contracts.ts";
import { toLines } from "#resources/details/page/values.tsx";
import { DrawerItem, DrawerSubTitle, NoItemsDetailItem } from "#ui/components/drawer/rows.tsx";
import { Div } from "#ui/elements/elements.ts";
import { getHttpRouteFilterLines } from "./filter-lines.ts";
import { toReferenceLink, toService } from "./reference-link.tsx";

/**
 * Only "RegularExpression" gets the tilde; a comparison without a type is exact, as the API has
 * it, and gets the equals sign.
 */
const formatComparison = ({ type, value }: Comparison) =>
  type === "RegularExpression" ? `~ ${value}` : `= ${value}`;

/**
 * HTTP matches give the method as a string, gRPC matches as an object with service and method,
 * either of which may be missing. Service "shop.Cart" with method "Add" reads "Method
 * shop.Cart/Add"; without the method it is "Method shop.Cart".
 */
const formatMethod = (method: RouteMatch["method"]) =>
  typeof method === "object"
    ? `Method ${[method.service, method.method].filter(Boolean).join("/")}`
    : method;

/** "POST, PathPrefix /checkout, header X-Version = 2" */
export const describeMatch = ({
  method,
  path,
  headers = [],
  queryParams = [],
}: RouteMatch): string =>
  [
    method && formatMethod(method),
    path && `${path.type ?? "PathPrefix"} ${path.value ?? "/"}`,
    ...headers.map((header) => `header ${header.name} ${formatComparison(header)}`),
    ...queryParams.map((query) => `query ${query.name} ${formatComparison(query)}`),
  ]
    .filter(Boolean)
    .join(", ");

/**
 * A weight says something only in relation to others, so it is shown only when the rule has
 * several backends. One left out counts as 1, while an explicit 0, which takes no traffic, is kept
 * as 0.
 */
const toBackend = (
  backend: BackendReference,
  namespace: string | undefined,
  hasOthers: boolean,
  tab: ClusterTab,
) => (
  <>
    {toReferenceLink(backend, toService, namespace, tab)}
    {backend.port !== undefined && `:${backend.port}`}
    {hasOthers && ` (weight ${backend.weight ?? 1})`}
  </>
);

type RuleProps = ClusterTab & { readonly rule: RouteRule; readonly namespace: string | undefined };

const hasMatches = ({ kind }: Route) => kind === "HTTPRoute" || kind === "GRPCRoute";

/**
 * A rule without matches applies to all requests, hence the "*". Filters are keyed by position
 * because the same type can occur more than once. Each timeout gets a line only if it is set.
 */
export const HttpRouteRuleDetails = ({ rule, namespace, ...tab }: RuleProps) => {
  const { matches = [], filters = [], timeouts } = rule;

  return (
    <>
      <DrawerItem name="Matches" labelsOnly={matches.length === 0}>
        {matches.length > 0 ? toLines(matches.map(describeMatch)) : "*"}
      </DrawerItem>
      {filters.length > 0 && (
        <DrawerItem name="Filters">
          {filters.map((filter, index) => (
            <div key={String(index)}>
              <b>{filter.type}</b>
              <Div $padding={{ left: "s" }}>{toLines(getHttpRouteFilterLines(filter))}</Div>
            </div>
          ))}
        </DrawerItem>
      )}
      <Backends rule={rule} namespace={namespace} {...tab} />
      {timeouts && (
        <DrawerItem name="Timeouts">
          {toLines([
            ...(timeouts.request ? [`request: ${timeouts.request}`] : []),
            ...(timeouts.backendRequest ? [`backendRequest: ${timeouts.backendRequest}`] : []),
          ])}
        </DrawerItem>
      )}
    </>
  );
};

/**
 * Serves both as one row within HttpRouteRuleDetails and as the whole of a rule for TLS, TCP and
 * UDP routes, which is why it takes the same props.
 */
const Backends = ({ rule: { backendRefs = [] }, namespace, ...tab }: RuleProps) => (
  <DrawerItem name="Backends">
    {backendRefs.length > 0
      ? toLines(
          backendRefs.map((backend) => toBackend(backend, namespace, backendRefs.length > 1, tab)),
        )
      : "<none>"}
  </DrawerItem>
);

/** Which requests go where. */
export const RouteRules = ({ object, ...tab }: DetailsProps<Route>) => {
  const rules = object.getRules();
  // Both components accept RuleProps, so the choice can be made once, ahead of the loop.
  const Rule = hasMatches(object) ? HttpRouteRuleDetails : Backends;

  // A lone rule without a name gets no title, as there is nothing to tell it from. Otherwise the
  // title is the name or the position counted from one, so the second unnamed rule is "Rule 2".
  return rules.length === 0 ? (
    <NoItemsDetailItem>No rules</NoItemsDetailItem>
  ) : (
    rules.map((rule, index) => (
      <div key={String(index)}>
        {(rules.length > 1 || rule.name) && (
          <DrawerSubTitle>{rule.name ?? `Rule ${index + 1}`}</DrawerSubTitle>
        )}
        <Rule rule={rule} namespace={object.getNs()} {...tab} />
      </div>
    ))
  );
};
