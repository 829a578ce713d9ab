/*
 * Applies the three kinds of patches that an API server accepts and compares objects for changes.
 * The content type picks the way: a JSON patch runs its operations in turn, a merge patch overlays
 * maps and replaces the rest, and a strategic merge patch also consults the schema to merge lists
 * by key. The last calls itself through the lists and maps of the patch, passing along the schema
 * that belongs to each part. The merges copy the maps and lists they change, so the target is left
 * as it was.
 */
import { isDeepStrictEqual } from "node:util";
import jsonPatch from "fast-json-patch";
import { resolveSchema, type Schema } from "./recording.ts";
import { badRequest, Refusal } from "./refusal.ts";

// biome-ignore lint/suspicious/noExplicitAny: patches reach every value of every object
type Value = any;

/**
 * Both null and arrays are "object" to typeof, so they have to be ruled out.
 */
const isMap = (value: Value) =>
  typeof value === "object" && value !== null && !Array.isArray(value);

const mergePatch = (target: Value, patch: Value): Value => {
  // Anything but a map replaces the target whole, lists included.
  if (!isMap(patch)) {
    return patch;
  }

  const merged = isMap(target) ? { ...target } : {};

  for (const [key, value] of Object.entries(patch)) {
    if (value === null) {
      delete merged[key];
    } else {
      // Recurses even where the target has no such key, so that nulls inside a new map are dropped
      // and not stored. {a: 1, b: 2} patched with {b: null, c: {d: null}} gives {a: 1, c: {}}.
      merged[key] = mergePatch(merged[key], value);
    }
  }

  return merged;
};

/**
 * Keys of a patch that say how to merge and must not end up as fields of the object.
 */
const directives = /^\$(?:patch|retainKeys|setElementOrder\/|deleteFromPrimitiveList\/)/;

const strategicMergeLists = (
  target: Value[],
  patch: Value[],
  order: Value[] | undefined,
  schema: Schema | undefined,
): Value[] => {
  const mergeKey = schema?.["x-kubernetes-patch-merge-key"];

  // One item with this directive makes the remaining items of the patch the whole new list, and
  // the target's items are dropped.
  if (patch.some((item) => item?.$patch === "replace")) {
    return patch.filter((item) => item.$patch !== "replace");
  }

  if (!mergeKey) {
    // Without a merge key the items are compared as plain values: [a, b] and [b, c] give [a, b,
    // c].
    const merged = [...new Set([...target, ...patch])];

    return order ? sortAs(merged, order, (item) => item) : merged;
  }

  const merged = [...target];

  for (const item of patch) {
    if (item[mergeKey] === undefined) {
      throw badRequest(
        `map: ${JSON.stringify(item)} does not contain declared merge key: ${mergeKey}`,
      );
    }

    const index = merged.findIndex((one) => one[mergeKey] === item[mergeKey]);

    if (item.$patch === "delete") {
      // An index of -1 means there is nothing to delete; the count of 0 then keeps splice from
      // taking the last item.
      merged.splice(index, index < 0 ? 0 : 1);
    } else if (index < 0) {
      // Merged into an empty map and not pushed as it is, so that directives and nulls within the
      // item are handled too.
      merged.push(strategicMerge({}, item, schema?.items));
    } else {
      merged[index] = strategicMerge(merged[index], item, schema?.items);
    }
  }

  return order
    ? sortAs(
        merged,
        order.map((item) => item[mergeKey]),
        (item) => item[mergeKey],
      )
    : merged;
};

// Puts what an order names in that order, and leaves the rest behind what stood before it.
const sortAs = (items: Value[], order: Value[], getKey: (item: Value) => Value): Value[] => {
  // The items named by the order fill, in that order, the slots that such items held before; the
  // others don't move. [a, x, b, c] with the order [c, a, b] becomes [c, x, a, b]. Keys in the
  // order without an item add nothing.
  const ordered = order.flatMap((key) => items.filter((item) => getKey(item) === key));
  const sorted: Value[] = [];

  for (const item of items) {
    if (order.includes(getKey(item))) {
      sorted.push(ordered.shift());
    } else {
      sorted.push(item);
    }
  }

  return sorted;
};

const strategicMerge = (target: Value, patch: Value, givenSchema: Schema | undefined): Value => {
  const schema = resolveSchema(givenSchema);

  if (!isMap(patch)) {
    return patch;
  }

  if (patch.$patch === "replace") {
    const { $patch: _, ...replacement } = patch;

    return replacement;
  }

  const merged = isMap(target) ? { ...target } : {};

  // Drops the target's keys that aren't listed before the patch is merged in, so that fields of a
  // former choice don't linger beside the new one.
  if (patch.$retainKeys) {
    for (const key of Object.keys(merged)) {
      if (!patch.$retainKeys.includes(key)) {
        delete merged[key];
      }
    }
  }

  const getOrder = (key: string) => patch[`$setElementOrder/${key}`];
  // A patch may give just the order of a list without changing its items, so those keys are added
  // to the ones with values.
  const keys = new Set([
    ...Object.keys(patch).filter((key) => !directives.test(key)),
    ...Object.keys(patch)
      .filter((key) => key.startsWith("$setElementOrder/"))
      .map((key) => key.slice("$setElementOrder/".length)),
  ]);

  for (const key of keys) {
    const value = patch[key];
    // Maps with free keys, such as labels, have no property for a key, so the schema of their
    // values is used.
    const property =
      resolveSchema(schema?.properties?.[key]) ??
      (typeof schema?.additionalProperties === "object" ? schema.additionalProperties : undefined);

    // A list is merged only where the schema's patch strategy says so. Without that,
    // strategicMerge gets the array and, as it isn't a map, puts it in place of the old list. A
    // key that has only an order and no merge strategy changes nothing.
    if (value === null || value?.$patch === "delete") {
      delete merged[key];
    } else if (
      (Array.isArray(value) || getOrder(key)) &&
      property?.["x-kubernetes-patch-strategy"]?.includes("merge")
    ) {
      merged[key] = strategicMergeLists(merged[key] ?? [], value ?? [], getOrder(key), property);
    } else if (value !== undefined) {
      merged[key] = strategicMerge(merged[key], value, property);
    }
  }

  // Runs after the merge, so a value that the patch both adds and deletes ends up deleted.
  for (const [key, removed] of Object.entries<Value[]>(patch)) {
    if (key.startsWith("$deleteFromPrimitiveList/")) {
      const list = key.slice("$deleteFromPrimitiveList/".length);
      merged[list] = merged[list]?.filter((item: Value) => !removed.includes(item));
    }
  }

  return merged;
};

/** For an API server, what is not there is null. */
const isTestForNothing = (object: Value, { op, path, value }: Value) =>
  op === "test" && value === null && jsonPatch.getValueByPointer(object, path) === undefined;

/** An object after a JSON patch. */
export const applyOperations = (target: Value, operations: Value): Value => {
  if (!Array.isArray(operations)) {
    throw badRequest("json: cannot unmarshal object into Go value of type jsonpatch.Patch");
  }

  try {
    // Each operation sees the result of those before it. applyPatch changes the document it is
    // given, hence the clone: the target stays intact even if a later operation fails, and then
    // none of them takes effect.
    return operations.reduce(
      (object, operation) =>
        isTestForNothing(object, operation)
          ? object
          : jsonPatch.applyPatch(object, [operation], true).newDocument,
      structuredClone(target),
    );
  } catch {
    throw new Refusal(
      422,
      "Invalid",
      "the server rejected our request due to an error in our request",
    );
  }
};

/** An object after a patch, by the content type of the patch. */
export const applyPatch = (
  target: Value,
  patch: Value,
  type: string,
  { schema, isCustom }: { readonly schema: Schema | undefined; readonly isCustom: boolean },
): Value => {
  if (type === "application/json-patch+json") {
    return applyOperations(target, patch);
  }

  if (type === "application/merge-patch+json") {
    return mergePatch(target, patch);
  }

  // Custom resources don't take this kind of patch, so they fall through to the refusal, which
  // also leaves it out of the accepted types.
  if (type === "application/strategic-merge-patch+json" && !isCustom) {
    return strategicMerge(target, patch, schema);
  }

  const supported = ["application/json-patch+json", "application/merge-patch+json"];

  throw new Refusal(
    415,
    "UnsupportedMediaType",
    `the body of the request was in an unknown format - accepted media types include: ${[
      ...supported,
      ...(isCustom ? [] : ["application/strategic-merge-patch+json"]),
    ].join(", ")}`,
  );
};

/** Whether two objects say the same, apart from their versions. */
export const isSame = (one: Value, other: Value) =>
  isDeepStrictEqual(
    { ...one, metadata: { ...one.metadata, resourceVersion: "" } },
    { ...other, metadata: { ...other.metadata, resourceVersion: "" } },
  );
