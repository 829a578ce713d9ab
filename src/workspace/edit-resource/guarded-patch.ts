import {
  applyOperation,
  compare,
  deepClone,
  type Operation,
  unescapePathComponent,
} from "fast-json-patch";
import { isObject } from "#core/utilities/values/defined.ts";

/**
 * The patch that turns one object into another. It names the elements of lists by their index, and others may
 * have put elements before them meanwhile. So it also tests that it changes the elements that it means, for the
 * server to refuse it otherwise.
 */
export const createGuardedPatch = (before: object, after: object): readonly Operation[] => {
  const document = deepClone(before) as object;

  return compare(before, after).flatMap((operation) => {
    const tests = getTests(document, operation.path);
    applyOperation(document, operation);

    return [...tests, operation];
  });
};

/** For each element of a list on the way. */
const getTests = (document: object, path: string): readonly Operation[] => {
  const tests: Operation[] = [];
  let current: unknown = document;
  let reached = "";

  for (const segment of path.split("/").slice(1)) {
    const value: unknown = isObject(current)
      ? (current as Readonly<Record<string, unknown>>)[unescapePathComponent(segment)]
      : undefined;
    reached += `/${segment}`;

    if (Array.isArray(current) && value !== undefined) {
      tests.push(...getTestsOfElement(value, reached));
    }

    current = value;
  }

  return tests;
};

const getTestsOfElement = (element: unknown, path: string): readonly Operation[] => {
  if (!isObject(element)) {
    return [{ op: "test", path, value: element }];
  }

  const plain = Object.entries(element).filter(([, value]) => !isObject(value));
  const names = plain.filter(([key]) => key === "name");

  return (names.length > 0 ? names : plain).map(([key, value]) => ({
    op: "test",
    path: `${path}/${key.replaceAll("~", "~0").replaceAll("/", "~1")}`,
    value,
  }));
};
