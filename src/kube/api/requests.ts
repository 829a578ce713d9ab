import type { KubeJsonApiListMetadata } from "./documents.ts";
import type { QueryPairs } from "./json-api.ts";
import type { ResourceDescriptor } from "./kube-object.ts";
import type { PatchStrategy } from "./paths.ts";
import type { OnPiece } from "./read-answer.ts";

// What the verbs of a `KubeApi` take and give

export type ListParameters = {
  /** Empty for all namespaces. */
  readonly namespace?: string | undefined;
  readonly reqInit?: RequestInit | undefined;
};

export type RequestOptions = {
  readonly query?: QueryPairs | undefined;
  readonly init?: RequestInit | undefined;
};

export type ListRequest = RequestOptions & {
  readonly namespace?: string | undefined;
  readonly onPiece?: OnPiece | undefined;
};
export type ListAnswer = { readonly path: string; readonly document: unknown };

export type ObjectRequest = RequestOptions & { readonly desc: ResourceDescriptor };
export type SubResourceRequest = ObjectRequest & {
  /** Begins with a slash. */
  readonly subResource: string;
};

/** Operations for a JSON patch, else the fields that change. */
export type PatchBody = object;

export type PatchRequest = ObjectRequest & {
  readonly data: PatchBody;
  readonly strategy?: PatchStrategy | undefined;
};

export type SubResourcePatch = PatchRequest & SubResourceRequest;

export type CreateRequest = {
  readonly desc: Partial<ResourceDescriptor>;
  readonly data?: object | undefined;
  readonly init?: RequestInit | undefined;
};

export type PropagationPolicy = "Background" | "Foreground" | "Orphan";

export type DeleteRequest = ResourceDescriptor & { readonly propagationPolicy?: PropagationPolicy };

/** How many replicas an object is to have, and has. */
export type Scale = {
  readonly spec?: { readonly replicas?: number };
  readonly status?: { readonly replicas?: number };
};

/** One page of a list. */
export type KubeObjectList<SomeObject> = {
  readonly items?: readonly SomeObject[];
  readonly metadata?: KubeJsonApiListMetadata;
  readonly apiVersion?: string;
  readonly kind?: string;
};
