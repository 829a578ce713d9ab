/*
 * Checks what becomes of values that JSON can't hold or would lose, of cycles and deep nesting,
 * and of errors that carry more than they should.
 */
import { expect, it } from "vitest";
import { toPrintable } from "./printable.ts";

class Pod {
  readonly name = "web";
  /**
   * A reference to itself, which would recurse without end if visited objects were not remembered.
   */
  readonly owner: unknown = this;
  readonly open = () => {};
}

// In the last row the outer record is level 0 and the value of `e` level 5, the deepest one
// copied; `f` and `g` lie on level 6 and are only named.
it.each<[unknown, unknown]>([
  [undefined, "undefined"],
  [
    [null, 1, true, 2n, Symbol("a")],
    [null, 1, true, "2", "Symbol(a)"],
  ],
  [new Pod(), { name: "web", owner: "[Circular]", open: "[Function]" }],
  [new Map([["a", new Set([1])]]), [["a", [1]]]],
  [
    { at: new Date(0), body: new Uint8Array(5) },
    { at: "1970-01-01T00:00:00.000Z", body: "[Uint8Array: 5 bytes]" },
  ],
  [
    { a: { b: { c: { d: { e: { f: {}, g: [] } } } } } },
    { a: { b: { c: { d: { e: { f: "[Object]", g: "[Array]" } } } } } },
  ],
])("tells what %o is", (value, printable) => {
  expect(toPrintable(value)).toEqual(printable);
});

it("keeps of an error what can't hold a request with its secrets", () => {
  const error = Object.assign(new Error("refused", { cause: new Error("no route") }), {
    code: "ECONNREFUSED",
    request: { headers: { authorization: "Bearer secret" } },
  });

  // `request` must be absent: only a fixed set of fields is picked from an error.
  expect(toPrintable(error)).toEqual({
    name: "Error",
    message: "refused",
    stack: error.stack,
    code: "ECONNREFUSED",
    cause: expect.objectContaining({ message: "no route" }),
  });
});
