export type ParsedKubeApi = {
  /** The path of the collection in all namespaces: "/apis/apps/v1/deployments". */
  readonly apiBase: string;
  /** "/api" or "/apis" */
  readonly apiPrefix: string;
  /** Empty for the core group. */
  readonly apiGroup: string;
  /** "v1" */
  readonly apiVersion: string;
  /** "apps/v1" */
  readonly apiVersionWithGroup: string;
  readonly namespace?: string;
  readonly resource: string;
  readonly name?: string;
};

// The first that fits holds: "/api/v1/namespaces/default/pods" are the pods of a namespace.
const shapes = [
  "/apis/{group}/{version}/namespaces/{namespace}/{resource}/{name}",
  "/apis/{group}/{version}/namespaces/{namespace}/{resource}",
  "/api/{version}/namespaces/{namespace}/{resource}/{name}",
  "/apis/{group}/{version}/{resource}/{name}",
  "/api/{version}/namespaces/{namespace}/{resource}",
  "/apis/{group}/{version}/{resource}",
  "/api/{version}/{resource}/{name}",
  "/api/{version}/{resource}",
].map((shape) => new RegExp(`^${shape.replaceAll(/\{(\w+)\}/g, "(?<$1>[^/]+)")}$`));

/** Reads the path of an object or of a collection, also within a URL. Nothing for any other path. */
export const parseKubeApi = (path: string): ParsedKubeApi | undefined => {
  const pathname = path && URL.parse(path, "http://localhost")?.pathname;

  if (!pathname) {
    return undefined;
  }

  const matched = shapes.map((shape) => shape.exec(pathname)).find(Boolean)?.groups;

  if (!matched) {
    return undefined;
  }

  const { group = "", version = "", resource = "", namespace, name } = decodeAll(matched);
  const apiPrefix = group ? "/apis" : "/api";
  const apiVersionWithGroup = group ? `${group}/${version}` : version;

  return {
    apiBase: `${apiPrefix}/${apiVersionWithGroup}/${resource}`,
    apiPrefix,
    apiGroup: group,
    apiVersion: version,
    apiVersionWithGroup,
    resource,
    ...(namespace && { namespace }),
    ...(name && { name }),
  };
};

/** The page of the cluster that lists an object or a collection: "/apis/apps/deployments". */
export const toResourcePath = (path: string): string | undefined => {
  const api = parseKubeApi(path);

  return api && [api.apiPrefix, api.apiGroup, api.resource].filter(Boolean).join("/");
};

const decodeAll = (segments: Readonly<Record<string, string | undefined>>) =>
  Object.fromEntries(
    Object.entries(segments).map(([part, segment]) => [part, segment && decode(segment)]),
  );

const decode = (segment: string) => {
  try {
    return decodeURIComponent(segment);
  } catch {
    return segment;
  }
};

export type KubeApiParts = {
  readonly apiPrefix?: string | undefined;
  /** Without a group given besides, the version may hold it: "apps/v1". */
  readonly apiGroup?: string | undefined;
  readonly apiVersion: string;
  readonly resource: string;
  readonly namespace?: string | undefined;
  readonly name?: string | undefined;
};

/** The path of an object, or of a collection when no name is given. Every self link comes from here. */
export const createKubeApiURL = ({
  apiPrefix = "/apis",
  apiGroup,
  apiVersion,
  resource,
  namespace,
  name,
}: KubeApiParts): string =>
  [
    apiPrefix,
    apiGroup ? `${apiGroup}/${apiVersion}` : apiVersion,
    ...(namespace ? ["namespaces", encode(namespace)] : []),
    resource,
    ...(name ? [encode(name)] : []),
  ].join("/");

/** Names may hold whatever ends a path, as in "a?b". The ":" of many a role is left to be read. */
const encode = (segment: string) => encodeURIComponent(segment).replaceAll("%3A", ":");

/**
 * Whether an object can have these names. Anybody may write others into a reference to one, and its path would lead
 * elsewhere.
 */
export const canNameObject = ({ name, namespace }: Pick<KubeApiParts, "name" | "namespace">) =>
  [name ?? "", namespace || "default"].every((each) => !/^\.{0,2}$|[/%]/.test(each));

/** What a path has behind it is for the program or part of an object that answers there. */
const beforeProxied =
  /^\/(?:api\/[^/]+|apis\/[^/]+\/[^/]+)\/(?:namespaces\/[^/]+\/)?(?!namespaces\/)[^/]+\/[^/]+\/proxy\//;

/** Whether a part of the path has a "/" or "%" in it. No name has, and the server would read another path there. */
export const hasHiddenPath = (path: string): boolean => {
  const [pathname = ""] = path.split("?");
  const [own = pathname] = beforeProxied.exec(pathname) ?? [];

  return /%2f|%25/i.test(own);
};

export type PatchStrategy = "json" | "merge" | "strategic";

const patchTypes: Readonly<Record<PatchStrategy, string>> = {
  json: "application/json-patch+json",
  merge: "application/merge-patch+json",
  strategic: "application/strategic-merge-patch+json",
};

/** The content type that tells the server of which kind a patch is. */
export const toPatchHeader = (strategy: PatchStrategy): string => patchTypes[strategy];

/**
 * Whether a program in the cluster answers at a path, to whom the API server only hands the request on. That
 * may be anybody's.
 */
export const isOfProgramInCluster = (path: string): boolean =>
  /\/(?:nodes|pods|services)\/[^/?]+\/proxy(?:[/?]|$)/.test(path);

/** The parts of "apps/v1". The core group has no name. */
export const parseApiVersion = (
  apiVersion: string,
): { readonly version: string; readonly apiGroup: string } => {
  const [version = "", apiGroup = ""] = apiVersion.split("/").reverse();

  return { version, apiGroup };
};
