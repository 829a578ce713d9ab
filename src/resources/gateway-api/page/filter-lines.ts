/*
 * Turns a route filter into lines of "name: value" for display. Each possible field yields a list
 * of no or one line, and spreading these lists leaves out what the filter doesn't set while
 * keeping a fixed order.
 */
import type { PathModifier, RouteFilter } from "#kube/kinds/gateway-api/route-rule.ts";

/**
 * Header changes of answers have the same shape, so one type serves both.
 */
type HeaderModifier = NonNullable<RouteFilter["requestHeaderModifier"]>;

/**
 * Only undefined and empty text are dropped. A plain truth test would also lose false, which must
 * show as "Allow Credentials: false".
 */
const getLine = (name: string, value: string | number | boolean | undefined) =>
  value === undefined || value === "" ? [] : [`${name}: ${value}`];

/**
 * Type "ReplacePrefixMatch" with "/v2" gives "ReplacePrefixMatch → /v2". Without a replacement,
 * the type stands alone.
 */
const formatPath = ({ type, replaceFullPath, replacePrefixMatch }: PathModifier) => {
  const replacement = replaceFullPath ?? replacePrefixMatch;

  return replacement === undefined ? type : `${type} → ${replacement}`;
};

const getHeaderLines = (
  prefix: string,
  { set = [], add = [], remove = [] }: HeaderModifier = {},
) => {
  // No headers join to an empty text, which getLine then drops.
  const format = (headers: typeof set) =>
    headers.map(({ name, value }) => `${name}=${value}`).join(", ");

  // With the prefix "Resp ", setting X-A to 1 gives "Resp Set: X-A=1". Removed headers are bare
  // names without values.
  return [
    ...getLine(`${prefix}Set`, format(set)),
    ...getLine(`${prefix}Add`, format(add)),
    ...getLine(`${prefix}Remove`, remove.join(", ")),
  ];
};

/** Says in words what a filter does to requests and answers. */
export const getHttpRouteFilterLines = ({
  urlRewrite,
  requestRedirect,
  requestHeaderModifier,
  responseHeaderModifier,
  requestMirror,
  extensionRef,
  cors,
}: RouteFilter): readonly string[] => [
  ...getLine("Path", urlRewrite?.path && formatPath(urlRewrite.path)),
  ...getLine("Hostname", urlRewrite?.hostname),
  ...getLine("Scheme", requestRedirect?.scheme),
  ...getLine("Hostname", requestRedirect?.hostname),
  ...getLine("Port", requestRedirect?.port),
  ...getLine("Status", requestRedirect?.statusCode),
  ...getLine("Path", requestRedirect?.path && formatPath(requestRedirect.path)),
  ...getHeaderLines("", requestHeaderModifier),
  ...getHeaderLines("Resp ", responseHeaderModifier),
  ...getLine("Mirror", requestMirror?.backendRef.name),
  ...getLine(
    "ExtensionRef",
    extensionRef && `${extensionRef.group}/${extensionRef.kind}/${extensionRef.name}`,
  ),
  ...getLine("Allow Origins", cors?.allowOrigins?.join(", ")),
  ...getLine("Allow Methods", cors?.allowMethods?.join(", ")),
  ...getLine("Allow Headers", cors?.allowHeaders?.join(", ")),
  ...getLine("Expose Headers", cors?.exposeHeaders?.join(", ")),
  ...getLine("Allow Credentials", cors?.allowCredentials),
  ...getLine("Max Age", cors?.maxAge === undefined ? undefined : `${cors.maxAge}s`),
];
