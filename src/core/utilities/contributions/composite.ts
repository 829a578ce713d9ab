import { iter } from "#core/utilities/iteration/iteration.ts";
import { type Result, result } from "#core/utilities/results/result.ts";

export type CompositeId = string | symbol;

/** A tree of values that were given in a flat list, each with its own id and that of its parent. */
export type Composite<Value> = {
  readonly id: CompositeId;
  readonly parentId?: CompositeId | undefined;
  readonly value: Value;
  readonly children: readonly Composite<Value>[];
};

/** The ids from the root down to a composite. */
export type CompositePath = readonly CompositeId[];

const formatPath = (path: CompositePath) => `"${path.map(String).join(" -> ")}"`;

/** `"a", "b"` */
export const formatIds = (ids: readonly CompositeId[]): string =>
  ids.map((id) => `"${String(id)}"`).join(", ");

/** Each composite before its children. */
function* walk<Value>(root: Composite<Value>): Iterable<Composite<Value>> {
  yield root;

  for (const child of root.children) {
    yield* walk(child);
  }
}

export const forEachComposite = <Value>(
  root: Composite<Value>,
  callback: (composite: Composite<Value>) => unknown,
): void => iter.forEach(walk(root), callback);

export const findCompositeBy = <Value>(
  root: Composite<Value>,
  predicate: (value: Value) => unknown,
): Composite<Value> | undefined => iter.find(walk(root), ({ value }) => predicate(value));

/** Also true where the predicate holds for the composite itself. */
export const compositeHasDescendant =
  <Value>(predicate: (composite: Composite<Value>) => unknown) =>
  (composite: Composite<Value>): boolean =>
    iter.some(walk(composite), predicate);

/** `findComposite("menu", "file", "open")(menu)` */
export const findComposite =
  (...path: CompositePath) =>
  <Value>(root: Composite<Value>): Result<Composite<Value>, Error> => {
    if (path.length === 1 && path[0] !== root.id) {
      return notFound([], root, path);
    }

    let found = root;

    for (const [index, id] of path.slice(1).entries()) {
      const child = found.children.find((candidate) => candidate.id === id);

      if (!child) {
        return notFound(path.slice(0, index), found, path.slice(index + 1));
      }

      found = child;
    }

    return result.ok(found);
  };

const notFound = (
  ancestorIds: CompositePath,
  { id, children }: Composite<unknown>,
  rest: CompositePath,
) =>
  result.error(
    new Error(
      `Node ${formatPath([...ancestorIds, id])} does not have the descendant composite ${formatPath(rest)}, it does have the following children: ${formatIds(children.map((child) => child.id))}`,
    ),
  );

/** Calls back with the value of each composite on the way down a path. */
export const traverseComposite = <Value>(
  root: Composite<Value>,
  path: CompositePath,
  callback: (value: Value) => unknown,
): Result<undefined, Error> => {
  let level: readonly Composite<Value>[] = [root];

  for (const [index, id] of path.entries()) {
    const composite = level.find((candidate) => candidate.id === id);

    if (!composite) {
      const missing = formatPath(path.slice(0, index + 1));

      return result.error(
        new Error(`Failed to traverse composite, cannot find composite through path of ${missing}`),
      );
    }

    callback(composite.value);
    level = composite.children;
  }

  return result.ok();
};

/** Each composite with its path, before its children. */
export const normalizeComposite = <Value>(
  root: Composite<Value>,
): [path: CompositePath, composite: Composite<Value>][] => [
  [[root.id], root],
  ...root.children
    .flatMap((child) => normalizeComposite(child))
    .map(([path, composite]): [CompositePath, Composite<Value>] => [[root.id, ...path], composite]),
];

export const getCompositePaths = (root: Composite<unknown>): CompositePath[] =>
  normalizeComposite(root).map(([path]) => path);

/** Leaves out what the mapper gives no value for, with everything below. */
export const mapComposite = <Value, Mapped>(
  root: Composite<Value>,
  mapper: (value: Value) => Mapped | undefined,
): Composite<Mapped> | undefined => {
  const value = mapper(root.value);

  return value === undefined
    ? undefined
    : {
        ...root,
        value,
        children: root.children
          .map((child) => mapComposite(child, mapper))
          .filter((child) => child !== undefined),
      };
};
