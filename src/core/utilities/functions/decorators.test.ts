/*
 * Runs the same expectations against a synchronous and an asynchronous function, because the hooks
 * must see a settled value or error in both cases. A second group covers what decorating leaves
 * intact: order, `this`, members, types and the record of how a decorator was configured.
 */
import { describe, expect, expectTypeOf, it } from "vitest";
import {
  decorate,
  withCatchFor,
  withConfigurability,
  withDecoratorFor,
  withErrorSuppression,
} from "./decorators.ts";

const halve = (value: number) => {
  if (value % 2) {
    throw new RangeError(`${value} is odd`);
  }

  return value / 2;
};
/**
 * Being async, this turns the throw of `halve` into a rejection, which reaches the hooks through
 * the promise's `catch`.
 */
const halveLater = async (value: number) => halve(value);

describe.each([
  ["a synchronous function", halve],
  ["an asynchronous function", halveLater],
])("around %s", (_, toBeDecorated: (value: number) => unknown) => {
  // Each hook call is logged as its name followed by its arguments, so `seen` shows both order and
  // content.
  const record = (onCatch?: () => unknown) => {
    const seen: unknown[] = [];
    const note =
      (name: string) =>
      (...details: readonly unknown[]) =>
        seen.push([name, ...details]);

    const decorator = withDecoratorFor({
      tapBefore: note("before"),
      tapAfter: note("after"),
      tapCatch: note("catch"),
      ...(onCatch && { onCatch }),
    });

    return { seen, decorated: decorate(toBeDecorated, decorator) };
  };

  it("hooks see the outcome", async () => {
    const { seen, decorated } = record();

    expect(await decorated(6)).toBe(3);
    expect(seen).toEqual([
      ["before", [6]],
      ["after", 3, [6]],
    ]);
  });

  it("hooks see the error, which is thrown on", async () => {
    const { seen, decorated } = record();

    // The async arrow turns a synchronous throw into a rejection, so one assertion serves both
    // variants.
    await expect(async () => decorated(3)).rejects.toThrow("3 is odd");
    expect(seen).toEqual([
      ["before", [3]],
      ["catch", new RangeError("3 is odd"), [3]],
    ]);
  });

  it("something can stand in for the outcome of a failed call", async () => {
    const { seen, decorated } = record(() => "odd");

    expect(await decorated(3)).toBe("odd");
    // A replacement passes through the same success path as a normal outcome, so `tapAfter` sees
    // it. `tapCatch` stays silent, because it runs only when `onCatch` itself throws.
    expect(seen.at(-1)).toEqual(["after", "odd", [3]]);
  });

  it("errors are caught by their class", async () => {
    const describeError = (error: Error, [value]: readonly unknown[]) => [error.message, value];
    const catching = decorate(toBeDecorated, withCatchFor(describeError, RangeError, SyntaxError));
    const catchingOthers = decorate(toBeDecorated, withCatchFor(describeError, TypeError));

    expect(await catching(3)).toEqual(["3 is odd", 3]);
    await expect(async () => catchingOthers(3)).rejects.toThrow("3 is odd");
  });

  it("errors can be suppressed", async () => {
    expect(await withErrorSuppression(toBeDecorated)(3)).toBeUndefined();
    expect(await withErrorSuppression(toBeDecorated)(6)).toBe(3);
  });
});

describe("a decorated function", () => {
  it("has the last decorator outermost", () => {
    const append = (letter: string) => (toBeDecorated: () => string) => () =>
      toBeDecorated() + letter;

    // The first decorator makes "xa" of "x", and the second wraps that result and makes "xab".
    expect(decorate(() => "x", append("a"), append("b"))()).toBe("xab");
  });

  it("keeps its this, and the members of the original", () => {
    const counter = {
      count: 3,
      getCount: withDecoratorFor({})(
        Object.assign(
          function (this: { count: number }) {
            return this.count;
          },
          { unit: "pods" },
        ),
      ),
    };

    expect(counter.getCount()).toBe(3);
    // The wrapper has the original function as its prototype, so `unit` is found by inheritance.
    expect(counter.getCount).toHaveProperty("unit", "pods");
    expect(String(counter.getCount)).toContain("return this.count");
  });

  it("knows its types", () => {
    expectTypeOf(withCatchFor(() => undefined, Error)(halveLater)).toEqualTypeOf<
      (value: number) => Promise<number | undefined>
    >();
    expectTypeOf(decorate(halve, withDecoratorFor({}))).toEqualTypeOf<typeof halve>();
  });

  it("tells how its decorator was configured", () => {
    const withNothing = withConfigurability((_id: string) => withDecoratorFor({}));

    // The inner factory adds its entry first, and the outer one appends to that list, so the
    // entries run from innermost to outermost.
    expect(withNothing("some-id")).toHaveProperty("__configured.configurations", [
      { configuration: [{}], unconfigured: withDecoratorFor },
      { configuration: ["some-id"], unconfigured: withNothing },
    ]);
  });
});
