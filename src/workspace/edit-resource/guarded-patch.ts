import { applyOperation, compare, type Operation, unescapePathComponent } from "fast-json-patch";
import { isObject } from "#core/utilities/values/defined.ts";

/**
 * The patch that turns one object into another, as long as others have left alone what it changes. The server is to
 * test that before each change, and refuses the patch otherwise. An element of a list is named by its index, so it
 * also tests that this is the element that is meant.
 */
export const createGuardedPatch = (before: object, after: object): readonly Operation[] => {
  const document = hideExactNumbers(before);

  return showExactNumbers(
    compare(document, hideExactNumbers(after)).flatMap((operation) => {
      const tests = getTests(document, operation);
      applyOperation(document, operation);

      return [...tests, operation];
    }),
  );
};

// What compares objects copies them as JSON, which knows no `bigint`.

const exactNumber = "\0exact number ";

const hideExactNumbers = (value: object): object =>
  JSON.parse(
    JSON.stringify(value, (_, each) => (typeof each === "bigint" ? exactNumber + each : each)),
  );

const showExactNumbers = (patch: readonly Operation[]): readonly Operation[] =>
  JSON.parse(JSON.stringify(patch), (_, each) =>
    typeof each === "string" && each.startsWith(exactNumber)
      ? BigInt(each.slice(exactNumber.length))
      : each,
  );

const getTests = (document: object, { op, path }: Operation): readonly Operation[] => {
  const tests: Operation[] = [];
  let parent: unknown;
  let current: unknown = document;
  let reached = "";

  for (const segment of path.split("/").slice(1)) {
    parent = current;
    current = isObject(parent)
      ? (parent as Readonly<Record<string, unknown>>)[unescapePathComponent(segment)]
      : undefined;
    reached += `/${segment}`;

    if (Array.isArray(parent) && current !== undefined) {
      tests.push(...getTestsOfElement(current, reached));
    }
  }

  // An added element moves those behind it. An added key would replace what others have put there.
  return Array.isArray(parent)
    ? tests
    : [...tests, { op: "test", path, value: op === "add" ? null : current }];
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
