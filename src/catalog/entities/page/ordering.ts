/*
 * Builds the comparators that put entities in order, and picks the one for the children of a
 * parent. Each comparator is a chain joined by `||`, where a difference of 0 hands the decision to
 * the next criterion. A registration for the parent can bring its own compare; otherwise the
 * default goes by the order number of the kind, then by leaf or not, then by label. Labels and
 * declarations are read while comparing, so a sort inside a MobX computed is redone when they
 * change.
 */
import type { IComputedValue } from "mobx";
import { make, provide } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { orderNumberOf } from "#core/utilities/contributions/order.ts";
import {
  type Entity,
  entityDeclarationInjectionToken,
  matchingRegistrationFor,
} from "#kube/entities/contracts.ts";
import {
  type CompareEntities,
  defaultOrderingInjectionToken,
  entityLabelInjectionToken,
  mapComparatorInjectionToken,
  orderNumberOfChildInjectionToken,
  sortChildrenHandlerRegistrationInjectionToken,
  sortChildrenInjectionToken,
} from "../contracts.ts";

/**
 * With numeric, "node-2" comes before "node-10"; with caseFirst, "a" comes before "A". The
 * undefined locale means the default one of the runtime.
 */
const labels = new Intl.Collator(undefined, { numeric: true, caseFirst: "lower", usage: "sort" });

const compareNumbers = (one: number | undefined, other: number | undefined) =>
  orderNumberOf({ orderNumber: one }) - orderNumberOf({ orderNumber: other });

export const mapComparatorInjectable = provide(mapComparatorInjectionToken, (di) => {
  const computedInjectMany = di.inject(computedInjectManyInjectionToken);
  // Asked for each comparison.
  const labelsByKind = new Map<string, IComputedValue<((entity: Entity) => string)[]>>();

  const labelOf = (entity: Entity) => {
    // The computed is made once for a kind and kept in the map, so a long sort doesn't build a new
    // one for each pair. If several labels are registered for a kind, the first is used.
    const [getLabel] = getOrInsertWith(labelsByKind, entity.kind, () =>
      computedInjectMany(entityLabelInjectionToken.for(entity.kind)),
    ).get();

    return getLabel?.(entity) ?? entity.metadata.name;
  };

  return (orderNumbers) => {
    const orderNumberOfEntity = ({ metadata }: Entity) => orderNumbers.get(metadata.id);

    // The comparator carries its own lookup as a property, so one object can serve as both compare
    // and orderNumberOf.
    return Object.assign(
      (one: Entity, other: Entity) =>
        compareNumbers(orderNumberOfEntity(one), orderNumberOfEntity(other)) ||
        labels.compare(labelOf(one), labelOf(other)),
      { orderNumberOf: orderNumberOfEntity },
    );
  };
});

/**
 * With an empty map no entity has an order number, the numbers tie, and the label alone decides.
 */
export const defaultNaturalOrderingInjectable = make(
  "default-natural-ordering",
  (di): CompareEntities => di.inject(mapComparatorInjectionToken)(new Map()),
);

export const defaultOrderingInjectable = provide(defaultOrderingInjectionToken, (di) => {
  const compareByLabel = di.inject(defaultNaturalOrderingInjectable);
  const declarations = di.inject(computedInjectManyInjectionToken)(entityDeclarationInjectionToken);

  const orderNumberOfKind = (entity: Entity) =>
    declarations.get().find(matchingRegistrationFor(entity))?.orderNumber;

  // For a leaf against a non-leaf of equally ordered kinds the second line gives 1 - 0 = 1, which
  // puts the leaf last. Two leaves give 0 and go on to their labels.
  return (one, other) =>
    compareNumbers(orderNumberOfKind(one), orderNumberOfKind(other)) ||
    Number(one.subKind === "leaf") - Number(other.subKind === "leaf") ||
    compareByLabel(one, other);
});

export const sortChildrenInjectable = provide(sortChildrenInjectionToken, (di) => {
  const registrations = di.inject(computedInjectManyInjectionToken)(
    sortChildrenHandlerRegistrationInjectionToken,
  );

  return (parent) =>
    registrations.get().find(matchingRegistrationFor(parent))?.compare ??
    di.inject(defaultOrderingInjectable);
});

export const orderNumberOfChildInjectable = provide(orderNumberOfChildInjectionToken, (di) => {
  const registrations = di.inject(computedInjectManyInjectionToken)(
    sortChildrenHandlerRegistrationInjectionToken,
  );

  // The fallback is a function too, so callers can call the result without checking whether a
  // handler is registered.
  return (parent) =>
    registrations.get().find(matchingRegistrationFor(parent))?.orderNumberOf ?? (() => undefined);
});
