import { pickBy } from "es-toolkit";
import { isDefined, isObject } from "#core/utilities/values/defined.ts";

// Lists of lists of objects are still told in full; what lies deeper is seldom what one looks for.
const deepestLevel = 5;

/**
 * A copy made of texts, numbers, lists and records only, which says what the value was. Any value can be
 * given, however it hangs together, and the copy can go to other processes and into JSON.
 */
export const toPrintable = (value: unknown): unknown => {
  const seen = new Set<object>();

  const copy = (part: unknown, level: number): unknown => {
    if (!isObject(part)) {
      return toPrintablePrimitive(part);
    }

    if (isPageNode(part)) {
      return describePageNode(part);
    }

    if (seen.has(part)) {
      return "[Circular]";
    }

    if (level > deepestLevel) {
      return Array.isArray(part) ? "[Array]" : "[Object]";
    }

    seen.add(part);
    const plain = toPlain(part);

    if (!isObject(plain)) {
      return toPrintablePrimitive(plain);
    }

    return Array.isArray(plain)
      ? plain.map((item) => copy(item, level + 1))
      : Object.fromEntries(
          Object.entries(plain).map(([key, item]) => [key, copy(item, level + 1)]),
        );
  };

  return copy(value, 0);
};

const toPrintablePrimitive = (value: unknown) => {
  if (typeof value === "function") {
    return "[Function]";
  }

  return value === null || ["string", "number", "boolean"].includes(typeof value)
    ? value
    : String(value);
};

const toPlain = (value: object): unknown => {
  if (value instanceof Error) {
    return pickFromError(value);
  }

  if (value instanceof Map || value instanceof Set) {
    return Array.from(value);
  }

  if (ArrayBuffer.isView(value)) {
    return `[${value.constructor.name}: ${value.byteLength} bytes]`;
  }

  return "toJSON" in value && typeof value.toJSON === "function" ? value.toJSON() : value;
};

/** Errors of libraries often carry whole requests with them, and so the secrets of their headers. */
const pickFromError = (error: Error & { readonly code?: unknown }): object => {
  const { name, message, stack, code, cause } = error;
  const errors = error instanceof AggregateError ? error.errors : undefined;

  return pickBy({ name, message, stack, code, cause, errors }, isDefined);
};

type PageNode = { readonly nodeType: number; readonly nodeName: string };

const isPageNode = (value: object): value is PageNode =>
  "nodeType" in value && "nodeName" in value && typeof value.nodeType === "number";

const elementType = 1;

const describePageNode = (node: PageNode) =>
  node.nodeType === elementType
    ? `[${node.constructor.name}: ${node.nodeName}]`
    : `[${node.constructor.name}]`;
