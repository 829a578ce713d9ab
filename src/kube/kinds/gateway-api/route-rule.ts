import type { GatewayReference } from "./references.ts";

/** With a type, the value may be a regular expression. */
export type Comparison = { readonly type?: string; readonly value?: string };

type NamedComparison = Comparison & { readonly name: string };

/** The conditions for a request. All that are given must hold. */
export type RouteMatch = {
  readonly path?: Comparison;
  readonly headers?: readonly NamedComparison[];
  readonly queryParams?: readonly NamedComparison[];
  /** That of HTTP, such as "GET", or the one that a gRPC request calls. */
  readonly method?:
    | string
    | { readonly type?: string; readonly service?: string; readonly method?: string };
};

type Header = { readonly name: string; readonly value: string };

type HeaderModifier = {
  readonly set?: readonly Header[];
  readonly add?: readonly Header[];
  readonly remove?: readonly string[];
};

export type PathModifier = {
  readonly type: string;
  readonly replaceFullPath?: string;
  readonly replacePrefixMatch?: string;
};

/** Changes requests and answers on their way. */
export type RouteFilter = {
  readonly type: string;
  readonly urlRewrite?: { readonly path?: PathModifier; readonly hostname?: string };
  readonly requestRedirect?: {
    readonly scheme?: string;
    readonly hostname?: string;
    readonly port?: number;
    readonly statusCode?: number;
    readonly path?: PathModifier;
  };
  readonly requestHeaderModifier?: HeaderModifier;
  readonly responseHeaderModifier?: HeaderModifier;
  readonly requestMirror?: { readonly backendRef: GatewayReference };
  readonly extensionRef?: GatewayReference;
  readonly cors?: {
    readonly allowOrigins?: readonly string[];
    readonly allowMethods?: readonly string[];
    readonly allowHeaders?: readonly string[];
    readonly exposeHeaders?: readonly string[];
    readonly allowCredentials?: boolean;
    readonly maxAge?: number;
  };
};

export type BackendReference = GatewayReference & { readonly weight?: number };

export type RouteRule = {
  readonly name?: string;
  readonly matches?: readonly RouteMatch[];
  readonly filters?: readonly RouteFilter[];
  readonly backendRefs?: readonly BackendReference[];
  readonly timeouts?: { readonly request?: string; readonly backendRequest?: string };
};
