/*
 * Checks the helpers that read visibility, enabled state, ids and parents from plain contribution
 * objects, with flags given as plain values and as MobX observables or computed values.
 */
import { computed, observable } from "mobx";
import { describe, expect, it } from "vitest";
import {
  checkThatAllDiscriminablesAreExhausted,
  isEnabled,
  isVisible,
  matchesParentId,
  matchesParentIdOrUndefined,
  toIdentifiable,
} from "./contributions.ts";

describe("contributions", () => {
  // isVisible wins over isHidden when both are set, but an isVisible of undefined counts as not
  // set and leaves the choice to isHidden.
  it.each([
    [{}, true],
    [{ isVisible: false }, false],
    [{ isVisible: undefined, isHidden: false }, true],
    [{ isHidden: computed(() => true) }, false],
    [{ isVisible: observable.box(true), isHidden: true }, true],
  ])("isVisible of %j", (contribution, expected) => {
    expect(isVisible(contribution)).toBe(expected);
  });

  // Both null and undefined mean enabled, and undefined does so even when it comes out of a
  // computed value.
  it.each([
    [{}, true],
    [{ isEnabled: null }, true],
    [{ isEnabled: false }, false],
    [{ isEnabled: computed(() => false) }, false],
    [{ isEnabled: computed(() => undefined) }, true],
  ])("isEnabled of %j", (contribution, expected) => {
    expect(isEnabled(contribution)).toBe(expected);
  });

  it("toIdentifiable takes the id of an entry or of an injection", () => {
    // The key of the entry has to replace the id inside the value.
    const items = new Map([["a", { id: "old", size: 1 }]]);

    expect([...items].map(toIdentifiable)).toEqual([{ id: "a", size: 1 }]);
    expect(toIdentifiable({ instance: { size: 1 }, meta: { id: "a" } })).toEqual({
      id: "a",
      size: 1,
    });
  });

  it("are picked by their parent", () => {
    const items = [{ id: "root" }, { id: "a", parentId: "root" }];

    expect(items.filter(matchesParentId("root"))).toEqual([items[1]]);
    expect(items.filter(matchesParentIdOrUndefined(undefined))).toEqual([items[0]]);
  });

  it("of an unknown kind are named", () => {
    // The cast is needed because a never parameter takes no ordinary value. The error is returned,
    // not thrown.
    expect(checkThatAllDiscriminablesAreExhausted({ kind: "tray" } as never).message).toBe(
      "Tried to exhaust discriminables, but no instructions were found for tray",
    );
  });
});
