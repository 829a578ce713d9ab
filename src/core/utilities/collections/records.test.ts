/*
 * Checks that the record helpers read the right values at run time and keep exact types for the
 * type checker.
 */
import { describe, expect, expectTypeOf, it } from "vitest";
import { object, pickField } from "./records.ts";

describe("record functions", () => {
  it("pickField reads own and inherited fields, and nothing from what has none", () => {
    // Reading is plain property access, so the prototype's `id` counts as well.
    const inheriting: unknown = Object.create({ id: "inherited" });

    expect([{ id: "a" }, inheriting, {}, "text", null].map(pickField("id"))).toEqual([
      "a",
      "inherited",
      undefined,
      undefined,
      undefined,
    ]);
    // The field type is worked out for each member of the union: `string` for the object,
    // `undefined` for `undefined`.
    expectTypeOf([{ id: "a" }, undefined].map(pickField("id"))).toEqualTypeOf<
      (string | undefined)[]
    >();
  });

  it("keep the types of keys", () => {
    const limits: { readonly cpu: number; readonly memory?: number } = { cpu: 1 };

    expect(object.fromEntries(object.entries(limits))).toEqual(limits);
    expectTypeOf(object.entries(limits)).toEqualTypeOf<["cpu" | "memory", number][]>();
    expectTypeOf(object.keys(limits)).toEqualTypeOf<("cpu" | "memory")[]>();
  });
});
