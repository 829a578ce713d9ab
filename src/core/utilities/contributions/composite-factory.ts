/*
 * Turns a flat list, whose items name their parents, into nested composites, and reports bad ids
 * as an error Result rather than by throwing. The outer call fixes the options, and the function
 * it returns keeps no state between lists. The ids are checked first, since the recursion that
 * builds the nodes relies on them being unique. Then the items are grouped by parent id and the
 * trees are built downwards from the items without a parent.
 */
import { type ErrorResult, type Result, result } from "#core/utilities/results/result.ts";
import { type Composite, type CompositeId, formatIds } from "./composite.ts";

type Options<Item> = {
  /**
   * Called more than once for an item, as is getParentId, so both must give the same answer each
   * time.
   */
  readonly getId: (item: Item) => CompositeId;
  readonly getParentId: (item: Item) => CompositeId | undefined;
  /** Orders or picks the children of an item, and the roots, which have no parent. */
  readonly transformChildren?: (children: readonly Item[], parent?: Item) => readonly Item[];
  /** Gives an ok Result to go on without the items whose parents are missing. */
  readonly handleMissingParentIds?: (ids: MissingParentIds) => Result<unknown, Error>;
};

type MissingParentIds = {
  readonly missingParentIds: readonly CompositeId[];
  readonly availableParentIds: readonly CompositeId[];
};

const failure = (message: string): ErrorResult<Error> => result.error(new Error(message));

const refuseMissingParentIds = ({ missingParentIds, availableParentIds }: MissingParentIds) =>
  failure(
    `Tried to create a composite but encountered missing parent ids: ${formatIds(missingParentIds)}.\nAvailable parent ids are: ${formatIds(availableParentIds)}`,
  );

/**
 * Makes trees of flat lists:
 *
 *     const toMenu = createCompositeFactory({
 *       getId: (item: MenuItem) => item.id,
 *       getParentId: (item) => item.parentId,
 *       transformChildren: orderByOrderNumber,
 *     });
 */
export const createCompositeFactory = (<Item>({
  getId,
  getParentId,
  transformChildren = (children) => children,
  handleMissingParentIds = refuseMissingParentIds,
  multipleRoots = false,
}: Options<Item> & { readonly multipleRoots?: boolean }) =>
  (items: readonly Item[]): Result<Composite<Item> | Composite<Item>[], Error> => {
    // Dealt with before the search for a root, which would fail on an empty list even where
    // several roots, or none, are fine.
    if (items.length === 0) {
      return multipleRoots
        ? result.ok([])
        : failure("Tried to create a composite, but no items were present");
    }

    const checked = checkIds(
      items.map((item) => ({ id: getId(item), parentId: getParentId(item) })),
      handleMissingParentIds,
    );

    if (!checked.isOk) {
      return checked;
    }

    // Items without a parent land under the key undefined: "b<a a<root root" gives a: [b], root:
    // [a] and undefined: [root].
    const itemsByParentId = Map.groupBy(items, getParentId);
    const toComposite = (item: Item): Composite<Item> => {
      const id = getId(item);
      const children = transformChildren(itemsByParentId.get(id) ?? [], item);

      return { id, parentId: getParentId(item), value: item, children: children.map(toComposite) };
    };

    const [root, ...otherRoots] = itemsByParentId.get(undefined) ?? [];

    // Two items that are each other's parents get through checkIds, as both parents are known, and
    // end here.
    if (root === undefined) {
      return failure("Tried to create a composite, but no roots where found");
    }

    if (multipleRoots) {
      return result.ok(transformChildren([root, ...otherRoots]).map(toComposite));
    }

    return otherRoots.length === 0
      ? result.ok(toComposite(root))
      : failure(
          `Tried to create a composite, but multiple roots where encountered: ${formatIds([root, ...otherRoots].map(getId))}`,
        );
  }) as {
  <Item>(
    options: Options<Item> & { readonly multipleRoots: true },
  ): (items: readonly Item[]) => Result<Composite<Item>[], Error>;
  <Item>(options: Options<Item>): (items: readonly Item[]) => Result<Composite<Item>, Error>;
};

type Ids = { readonly id: CompositeId; readonly parentId: CompositeId | undefined };

const checkIds = (
  nodes: readonly Ids[],
  handleMissingParentIds: (ids: MissingParentIds) => Result<unknown, Error>,
): Result<unknown, Error> => {
  const ids = nodes.map(({ id }) => id);
  // Comes before the other checks: an item with neither id nor parent would otherwise count as its
  // own parent, since both are undefined.
  const wrongIds = ids.filter((id) => typeof id !== "string" && typeof id !== "symbol");

  if (wrongIds.length > 0) {
    return failure(
      `Tried to create a composite but encountered ${wrongIds.length} non string or symbol ids`,
    );
  }

  const ownParents = nodes.filter(({ id, parentId }) => id === parentId);

  if (ownParents.length > 0) {
    return failure(
      `Tried to create a composite, but found items with self as parent: ${formatIds(ownParents.map(({ id }) => id))}`,
    );
  }

  const knownIds = new Set(ids);

  if (knownIds.size < ids.length) {
    // Picks each later occurrence, and the set keeps one of them: ids a, b, a, a, b, c give a and
    // b.
    const repeatedIds = new Set(ids.filter((id, index) => ids.indexOf(id) < index));

    return failure(
      `Tried to create a composite but encountered non-unique ids: "${[...repeatedIds].map(String).join(", ")}"`,
    );
  }

  const parentIds = new Set(nodes.map(({ parentId }) => parentId));
  const missingParentIds = [...parentIds].filter(
    (id) => id !== undefined && !knownIds.has(id),
  ) as CompositeId[];

  // An ok Result from the handler lets the build go on. Items below a missing parent are then
  // grouped under an id that no node looks up, so they drop out with their descendants.
  return missingParentIds.length === 0
    ? result.ok()
    : handleMissingParentIds({ missingParentIds, availableParentIds: ids });
};
