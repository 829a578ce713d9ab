import { type MaybeReactive, maybeGet } from "#core/utilities/reactive/reactive.ts";

// `object` lets in what has none of the fields: only some kinds of a contribution may know them.
type MaybeVisible = object & {
  readonly isVisible?: MaybeReactive<boolean> | undefined;
  readonly isHidden?: MaybeReactive<boolean> | undefined;
};

type MaybeEnabled = object & {
  readonly isEnabled?: MaybeReactive<boolean | null | undefined>;
};

type MaybeChild = object & { readonly parentId?: unknown };

export const isVisible = (contribution: MaybeVisible): boolean => {
  if (contribution.isVisible !== undefined) {
    return maybeGet(contribution.isVisible);
  }

  return contribution.isHidden === undefined || !maybeGet(contribution.isHidden);
};

export const isEnabled = (contribution: MaybeEnabled): boolean =>
  maybeGet(contribution.isEnabled) ?? true;

type Entry = readonly [id: unknown, value: object];
type InjectionWithMeta = { readonly instance: object; readonly meta: { readonly id: string } };

type Identifiable<Given> = Given extends readonly [infer Id, infer Value]
  ? Value & { readonly id: Id }
  : Given extends { readonly instance: infer Instance }
    ? Instance & { readonly id: string }
    : never;

/** A copy that knows its id, of an entry of a map or of an injection that came with its `meta`. */
export const toIdentifiable = <Given extends Entry | InjectionWithMeta>(entry: Given) =>
  ("instance" in entry
    ? { ...entry.instance, id: entry.meta.id }
    : { ...entry[1], id: entry[0] }) as Identifiable<Given>;

/** `menuItems.filter(matchesParentId("file"))` */
export const matchesParentId =
  (id: string | symbol) =>
  (item: MaybeChild): boolean =>
    item.parentId === id;

/** As `matchesParentId`. Without an id it picks what has no parent. */
export const matchesParentIdOrUndefined =
  (id: string | symbol | undefined) =>
  (item: MaybeChild): boolean =>
    item.parentId === id;

/** To be thrown where every `kind` has been dealt with. It does not compile while one is left over. */
export const checkThatAllDiscriminablesAreExhausted = (leftOver: never): Error =>
  new Error(
    `Tried to exhaust discriminables, but no instructions were found for ${String((leftOver as { readonly kind: unknown }).kind)}`,
  );
