/*
 * Checks that values survive the way through encode and decode, above all those that JSON would
 * lose or change. Errors get tests of their own, since they are rebuilt from parts and not copied
 * whole.
 */
import { describe, expect, it } from "vitest";
import { decode, encode } from "./codec.ts";

const cross = (value: unknown) => decode(encode(value));

describe("codec", () => {
  // Strict equality matters here: toEqual would treat a key that holds undefined like a missing
  // one. 2 ** 53 - 1 is the largest integer that a number holds safely.
  it.each([
    { missing: undefined, none: null, list: [undefined, 1] },
    new Date("2027-01-01T00:00:00.123Z"),
    new Map([["a", new Set([1, 2])]]),
    { apiVersion: "v1", items: [{ name: "a" }, { name: "b", labels: { app: "web" } }] },
    undefined,
    2 ** 53 - 1,
    -0.1,
    "Größe 📦",
  ])("keeps %o", (value) => {
    expect(cross(value)).toStrictEqual(value);
  });

  it("keeps bytes apart from the message they came in", () => {
    const message = encode({ bytes: new Uint8Array([1, 2, 3]) });
    const { bytes } = decode(message) as { bytes: Uint8Array };
    // Overwrites the message after decoding. Were the bytes only a view into it, they would now
    // read 0, 0, 0.
    message.fill(0);

    expect([...bytes]).toEqual([1, 2, 3]);
  });

  // The code is no standard property of errors, so it would be lost if only name, message and
  // stack were carried.
  it("keeps what an error tells", () => {
    const cause = Object.assign(new TypeError("no such file"), { code: "ENOENT" });
    const error = new Error("could not read", { cause });

    const crossed = cross(error) as Error & { cause: Error & { code: string } };

    expect(crossed).toBeInstanceOf(Error);
    expect(crossed.message).toBe("could not read");
    expect(crossed.stack).toBe(error.stack);
    expect(crossed.cause).toMatchObject({ name: "TypeError", message: "no such file" });
    expect(crossed.cause.code).toBe("ENOENT");
  });

  it("keeps why a host could not be reached at any of its addresses", () => {
    const refusals = ["::1", "127.0.0.1"].map((address) => new Error(`refused by ${address}`));

    const crossed = cross(new AggregateError(refusals));

    expect(crossed).toBeInstanceOf(AggregateError);
    expect(crossed).toMatchObject({
      errors: [{ message: "refused by ::1" }, { message: "refused by 127.0.0.1" }],
    });
  });

  // The reason is a DOMException, which arrives as an ordinary Error. Code that recognises an
  // abort must therefore compare the name and not the class.
  it("carries an aborted signal's error by its name", () => {
    expect(cross(AbortSignal.abort().reason)).toMatchObject({ name: "AbortError" });
  });
});
