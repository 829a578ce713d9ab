import type { Factory, ScopeIds } from "./alias.ts";
import { type Cardinality, getInjectionToken2 } from "./injection-token.ts";

// Features and extensions declare kinds of terminals, of tabs and so on. A kind belongs to the scope that registers
// it, so that two extensions can give theirs the same name.

/** The name of a kind, which must not look as if it had scopes. */
export const toKindName = (whatItIsOf: string, name: string): string => {
  if (name.includes(":")) {
    throw new Error(
      `Tried to create ${whatItIsOf} kind "${name}", but ":" is reserved for scoping the kind to its registration.`,
    );
  }

  return name;
};

/** The name that a kind has outside of its scope. */
export const getScopedKindId = (kind: string, scopeIds: ScopeIds): string =>
  [...scopeIds, kind].join(":");

export const parseScopedKindId = (kindId: string) => {
  const parts = kindId.split(":");

  return { kind: parts.at(-1) ?? "", scopeIds: parts.slice(0, -1) };
};

/** The token for what a kind offers, which is specialised by the kind's scopes. */
export const getTokenOfKind = <F extends Factory>(
  id: string,
  kind: string,
  cardinality: Cardinality = "one",
) =>
  getInjectionToken2<F>({ id: `${id}-${kind}`, speciality: kind, cardinality: "zero-or-many" })(
    (scopeIds: ScopeIds) =>
      getInjectionToken2<F>({
        id: `${id}-${getScopedKindId(kind, scopeIds)}`,
        speciality: scopeIds,
        cardinality: cardinality as "one",
      })(),
  );

/** The token for what all kinds offer, which is specialised by a kind and then by its scopes. */
export const getTokenOfKinds = <F extends Factory>(id: string, cardinality?: Cardinality) =>
  getInjectionToken2<F>({ id, cardinality: "zero-or-many" })((kind: string) =>
    getTokenOfKind<F>(id, kind, cardinality),
  );
