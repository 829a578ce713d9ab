/*
 * Writes stored objects and lists of them as JSON text. The text of an object is kept without kind
 * and version, and `withKind` puts these in front by joining strings, so nothing is serialized
 * twice.
 */
import { getApiVersion, type Resource } from "./kinds.ts";
import type { StoredObject } from "./store.ts";

/**
 * Keyed by the object itself, so a stored object must be replaced and never changed in place, or
 * its old text would be sent.
 */
const texts = new WeakMap<StoredObject, string>();

/** An object as JSON, without its kind and version. Made once: lists of thousands repeat them. */
const getText = (object: StoredObject) => {
  const known = texts.get(object);

  if (known !== undefined) {
    return known;
  }

  const text = JSON.stringify(object);
  texts.set(object, text);

  return text;
};

/**
 * `slice(1)` drops the opening brace: `{"metadata":{}}` becomes
 * `{"kind":"Pod","apiVersion":"v1","metadata":{}}`. The text needs at least one property, or a
 * comma would be left over.
 */
const withKind = (kind: string, apiVersion: string, text: string) =>
  `{"kind":${JSON.stringify(kind)},"apiVersion":${JSON.stringify(apiVersion)},${text.slice(1)}`;

export const writeObject = (resource: Resource, object: StoredObject) =>
  withKind(resource.kind, getApiVersion(resource), getText(object));

export const writeList = (
  resource: Resource,
  items: readonly StoredObject[],
  metadata: { readonly resourceVersion: string; readonly continue?: string | undefined },
) =>
  withKind(
    `${resource.kind}List`,
    getApiVersion(resource),
    `{"metadata":${JSON.stringify(metadata)},"items":[${items
      .map((item) => (resource.isCustom ? writeObject(resource, item) : getText(item)))
      .join(",")}]}`,
  );
