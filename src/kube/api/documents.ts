import {
  type Guard,
  hasOptionalTypedProperty,
  hasTypedProperty,
  isNumber,
  isString,
} from "#core/utilities/values/guards.ts";

// How the documents of an API server are told apart

/** The metadata of an object as the server sends it, where it may lack anything. */
export type PartialMetadata = Readonly<Record<string, unknown>> & {
  readonly name?: string;
  readonly namespace?: string;
  readonly resourceVersion?: string;
};

export type PartialJsonApiData = {
  readonly apiVersion?: string;
  readonly kind?: string;
  readonly metadata?: PartialMetadata;
};

export type JsonApiData = PartialJsonApiData & {
  readonly apiVersion: string;
  readonly kind: string;
  readonly metadata: PartialMetadata;
};

export type KubeJsonApiListMetadata = {
  readonly resourceVersion?: string;
  /** Asks for the next page. */
  readonly continue?: string;
  /** How many come behind these. Not every server says so. */
  readonly remainingItemCount?: number;
};

export type JsonApiDataList<Item = PartialJsonApiData> = {
  readonly apiVersion: string;
  readonly kind: string;
  readonly metadata: KubeJsonApiListMetadata;
  readonly items: readonly Item[];
};

type PlainRecord = Readonly<Record<string, unknown>>;

export const isPlainRecord: Guard<PlainRecord> = (value): value is PlainRecord =>
  typeof value === "object" && value !== null && !Array.isArray(value);

export const isKubeJsonApiListMetadata: Guard<KubeJsonApiListMetadata> = (
  value,
): value is KubeJsonApiListMetadata =>
  isPlainRecord(value) &&
  hasOptionalTypedProperty(value, "resourceVersion", isString) &&
  hasOptionalTypedProperty(value, "continue", isString);

/** True for metadata that may lack anything, but has nothing wrong. */
export const isPartialJsonApiMetadata: Guard<PartialMetadata> = (value): value is PartialMetadata =>
  isPlainRecord(value) &&
  (["name", "namespace", "uid", "resourceVersion"] as const).every((name) =>
    hasOptionalTypedProperty(value, name, isString),
  );

/** True for the metadata of an object that the server has. */
export const isKubeJsonApiMetadata: Guard<PartialMetadata> = (value): value is PartialMetadata =>
  isPartialJsonApiMetadata(value) &&
  hasTypedProperty(value, "name", isString) &&
  hasTypedProperty(value, "uid", isString);

/** True for the items of a list, which the server sends without kind and version. */
export const isPartialJsonApiData: Guard<PartialJsonApiData> = (
  value,
): value is PartialJsonApiData =>
  isPlainRecord(value) &&
  hasOptionalTypedProperty(value, "apiVersion", isString) &&
  hasOptionalTypedProperty(value, "kind", isString) &&
  hasOptionalTypedProperty(value, "metadata", isPlainRecord);

/** True for the document of one object. */
export const isJsonApiData: Guard<JsonApiData> = (value): value is JsonApiData =>
  isPlainRecord(value) &&
  hasTypedProperty(value, "apiVersion", isString) &&
  hasTypedProperty(value, "kind", isString) &&
  hasTypedProperty(value, "metadata", isPlainRecord) &&
  !isKubeStatusData(value);

export const isJsonApiDataList = <Item>(
  value: unknown,
  isItem: Guard<Item>,
): value is JsonApiDataList<Item> =>
  isPlainRecord(value) &&
  hasTypedProperty(value, "metadata", isKubeJsonApiListMetadata) &&
  hasTypedProperty(value, "items", Array.isArray) &&
  value.items.every(isItem);

/** The answer of a server to a request that failed. */
export type KubeStatusData = {
  readonly kind: "Status";
  readonly apiVersion: string;
  readonly code: number;
  readonly message?: string;
  readonly reason?: string;
  readonly status?: string;
};

export const isKubeStatusData: Guard<KubeStatusData> = (value): value is KubeStatusData =>
  isPlainRecord(value) &&
  value.kind === "Status" &&
  hasTypedProperty(value, "apiVersion", isString) &&
  hasTypedProperty(value, "code", isNumber) &&
  (["message", "reason", "status"] as const).some((name) =>
    hasOptionalTypedProperty(value, name, isString),
  );
