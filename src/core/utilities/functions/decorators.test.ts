import { describe, expect, expectTypeOf, it, vi } from "vitest";
import { withConcurrencyLimit } from "#core/utilities/promises/concurrency.ts";
import {
  decorate,
  withCatchFor,
  withConfigurability,
  withDecoratorFor,
  withErrorSuppression,
} from "./decorators.ts";
import { withLruCacheFor } from "./lru-cache.ts";

const halve = (value: number) => {
  if (value % 2) {
    throw new RangeError(`${value} is odd`);
  }

  return value / 2;
};
const halveLater = async (value: number) => halve(value);

describe.each([
  ["a synchronous function", halve],
  ["an asynchronous function", halveLater],
])("around %s", (_, toBeDecorated: (value: number) => unknown) => {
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

    await expect(async () => decorated(3)).rejects.toThrow("3 is odd");
    expect(seen).toEqual([
      ["before", [3]],
      ["catch", new RangeError("3 is odd"), [3]],
    ]);
  });

  it("something can stand in for the outcome of a failed call", async () => {
    const { seen, decorated } = record(() => "odd");

    expect(await decorated(3)).toBe("odd");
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

    expect(withNothing("some-id")).toHaveProperty("__configured.configurations", [
      { configuration: [{}], unconfigured: withDecoratorFor },
      { configuration: ["some-id"], unconfigured: withNothing },
    ]);
  });
});

it("a cache forgets what was used least recently, and never keeps what is empty", () => {
  const length = vi.fn((text: string) => text.length);
  const cached = decorate(
    length,
    withLruCacheFor({ getKey: (text: string) => text.toLowerCase(), maxCacheSize: 2 }),
  );

  expect(["a", "BB", "A", "ccc", "a", "bb", "", ""].map((text) => cached(text))).toEqual([
    1, 2, 1, 3, 1, 2, 0, 0,
  ]);
  expect(length.mock.calls.flat()).toEqual(["a", "BB", "ccc", "bb", "", ""]);
});

describe("a limit of calls at once", () => {
  const startCalls = (limit: number) => {
    const started: (() => void)[] = [];
    const limited = withConcurrencyLimit(limit);
    const call = () => new Promise<void>((resolve) => started.push(resolve));
    const calls = Array.from({ length: 8 }, () => limited(call)());

    return { started, calls };
  };

  it("lets the others wait for their turn", async () => {
    const { started, calls } = startCalls(5);
    await vi.waitFor(() => expect(started).toHaveLength(5));

    started[2]?.();
    await calls[2];
    await vi.waitFor(() => expect(started).toHaveLength(6));
  });

  it("can be infinite", async () => {
    const { started } = startCalls(Number.POSITIVE_INFINITY);

    await vi.waitFor(() => expect(started).toHaveLength(8));
  });

  it("frees the place of a call that fails", async () => {
    const halveOneByOne = withConcurrencyLimit(1)(halve);

    await expect(halveOneByOne(3)).rejects.toThrow("3 is odd");
    expect(await halveOneByOne(4)).toBe(2);
  });

  it.each([0, -1, 1.5, Number.NaN, "5" as never])("refuses %s", (limit) => {
    expect(() => withConcurrencyLimit(limit)).toThrow(TypeError);
  });
});
