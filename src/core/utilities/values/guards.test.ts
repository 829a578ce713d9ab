/*
 * Checks the guards in two ways: what they answer when the program runs, and which types they
 * leave to the caller, by expectTypeOf. Guards of single values come first, then those that look
 * at properties or pairs. Several of the latter take another guard as an argument, so isString and
 * isNumber serve as building blocks throughout.
 */
import { describe, expect, expectTypeOf, it } from "vitest";
import {
  bindPredicate,
  hasDefinedTupleKey,
  hasDefinedTupleValue,
  hasDefiniteField,
  hasOptionalTypedProperty,
  hasOwnProperties,
  hasStringProperty,
  hasTypedProperty,
  isBuffer,
  isFunction,
  isNumber,
  isPromiseLike,
  isPromiseSettledFulfilled,
  isPromiseSettledRejected,
  isRecord,
  isString,
  isTuple,
  isTypedArray,
} from "./guards.ts";

/**
 * Its then method sits on the prototype, not on the instance, so a guard that asks for own
 * properties doesn't find it.
 */
class Query {
  // biome-ignore lint/suspicious/noThenProperty: what is tested
  then() {}
}

describe("guards of single values", () => {
  it.each([
    ["a promise", Promise.resolve(), true],
    // biome-ignore lint/suspicious/noThenProperty: what is tested
    ["an object with a then function", { then: () => {} }, true],
    // biome-ignore lint/suspicious/noThenProperty: what is tested
    ["an object with another then", { then: "later" }, false],
    ["an object whose class has a then method", new Query(), false],
    ["a function", () => {}, false],
    ["null", null, false],
  ])("isPromiseLike of %s", (_name, value, expected) => {
    expect(isPromiseLike(value)).toBe(expected);
  });

  // In the branch for numbers, value * 2 compiles only if the guard also rules out the promise
  // when it answers false.
  it("isPromiseLike tells the promised value's type", () => {
    const double = (value: number | Promise<number>) =>
      isPromiseLike(value) ? value.then((number) => number * 2) : value * 2;

    expect(double(2)).toBe(4);
    expectTypeOf(double).returns.toEqualTypeOf<number | Promise<number>>();
  });

  // Buffer is a subclass of Uint8Array, which is why one instanceof test covers both.
  it("isFunction picks the functions of a union, isBuffer any bytes", () => {
    const read = (value: string | (() => string)) => (isFunction(value) ? value() : value);

    expect([read("a"), read(() => "b")]).toEqual(["a", "b"]);
    expect([Buffer.from("a"), new Uint8Array(), [1], "a"].map(isBuffer)).toEqual([
      true,
      true,
      false,
      false,
    ]);
  });

  // A DataView is a view of bytes too, but has no elements or length, so it is excluded by name.
  it("isTypedArray is true for lists of numbers of one size only", () => {
    const values = [new Float64Array(), Buffer.from("a"), new DataView(new ArrayBuffer(1)), [1]];

    expect(values.map(isTypedArray)).toEqual([true, true, false, false]);
  });

  // The length must match exactly: a third item fails even though the first two fit. Each item is
  // tested by the guard at its own index, so the order counts as well.
  it.each([
    [["a", 1], true],
    [["a"], false],
    [["a", 1, 2], false],
    [[1, "a"], false],
    ["a1", false],
  ])("isTuple of a text and a number for %j", (value, expected) => {
    expect(isTuple(value, isString, isNumber)).toBe(expected);
  });

  it("parts settled promises", async () => {
    const outcomes = await Promise.allSettled([Promise.resolve(1), Promise.reject("late")]);

    expect(outcomes.filter(isPromiseSettledFulfilled).map(({ value }) => value)).toEqual([1]);
    expect(outcomes.filter(isPromiseSettledRejected).map(({ reason }) => reason)).toEqual(["late"]);
  });

  // An empty object passes, since there is no entry that could fail.
  it.each([
    [{ a: 1, b: 2 }, true],
    [{ a: 1, b: "2" }, false],
    [{}, true],
    ["text", false],
    [null, false],
  ])("isRecord of numbers for %j", (value, expected) => {
    expect(isRecord(value, isString, isNumber)).toBe(expected);
  });
});

describe("guards of properties", () => {
  // The name is found by a plain read, but is no property of the object itself, so the guards
  // treat it as missing.
  const inheriting: object = Object.create({ name: "inherited" });

  // An optional property may be missing or undefined, but null counts as a value and has to pass
  // the guard, which isString refuses.
  it.each([
    [{ name: "a" }, { string: true, optional: true }],
    [{ name: 1 }, { string: false, optional: false }],
    [{ name: null }, { string: false, optional: false }],
    [{ name: undefined }, { string: false, optional: true }],
    [{}, { string: false, optional: true }],
    [inheriting, { string: false, optional: true }],
  ])("%j has a text, or none", (subject, expected) => {
    expect({
      string: hasStringProperty(subject, "name"),
      optional: hasOptionalTypedProperty(subject, "name", isString),
    }).toEqual(expected);
  });

  // The question is whether the key exists, so b passes although its value is undefined.
  it("hasOwnProperties asks for every one", () => {
    expect(hasOwnProperties({ a: 1, b: undefined }, ["a", "b"])).toBe(true);
    expect(hasOwnProperties({ a: 1 }, ["a", "b"])).toBe(false);
  });

  it("filters pairs and objects down to what is there", () => {
    // A limit of 0 must survive the filter, which drops null and undefined rather than all falsy
    // values.
    const limits: Record<string, number | undefined> = { cpu: 0, memory: undefined };
    const limited = Object.entries(limits).filter(hasDefinedTupleValue);
    const pods: { readonly name: string; readonly node?: string }[] = [
      { name: "a", node: "one" },
      { name: "b" },
    ];
    const nodes = pods.filter(hasDefiniteField("node")).map(({ node }) => node);

    expect(limited).toEqual([["cpu", 0]]);
    // The undefined left in this type stands for a first pair that may not exist, not for the
    // value within a pair.
    expectTypeOf(limited[0]?.[1]).toEqualTypeOf<number | undefined>();
    expect(nodes).toEqual(["one"]);
    expectTypeOf(nodes).toEqualTypeOf<string[]>();
    expect(hasDefinedTupleKey([null, 1])).toBe(false);
  });

  // The bound guard takes one value and adds "code" and isNumber behind it. The index and list
  // that filter also passes are dropped, and so can't be mistaken for the guard's further
  // arguments.
  it("bindPredicate keeps what the guard tells", () => {
    const answers: object[] = [{ code: 1 }, { code: "1" }, {}];
    const codes = answers
      .filter(bindPredicate(hasTypedProperty, "code", isNumber))
      .map(({ code }) => code);

    expect(codes).toEqual([1]);
    expectTypeOf(codes).toEqualTypeOf<number[]>();
  });
});
