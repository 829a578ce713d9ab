/*
 * Compares base64 with what Buffer makes of the same texts, and tries its URL form and its
 * refusals.
 */
import { expect, it } from "vitest";
import { base64 } from "./base64.ts";

it.each(["", "??>", "Größe 📦", "\ufeffbyte order mark"])("encodes %j and back", (text) => {
  const encoded = Buffer.from(text).toString("base64");

  expect(base64.encode(text)).toBe(encoded);
  expect(base64.decode(encoded)).toBe(text);
});

it("encodes for URLs", () => {
  expect(base64.encode("??>")).toBe("Pz8+");
  expect(base64.urlEncode("??>")).toBe("Pz8-");
  // Two bytes need one "=" as padding, which urlEncode drops.
  expect(base64.urlEncode("??")).toBe("Pz8");
});

it("refuses bytes that are no text", () => {
  expect(() => base64.decode("/w==")).toThrow(TypeError);
});
