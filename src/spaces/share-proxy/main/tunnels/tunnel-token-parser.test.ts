/*
 * Feeds chunks to the parser and compares the tokens it reports and the bytes it lets through, for
 * headers cut at awkward places, a token in the body and headers that never end.
 */
import { expect, it, vi } from "vitest";
import { _TunnelTokenParser } from "./tunnel-token-parser.ts";

const pass = async (chunks: readonly string[]) => {
  const onToken = vi.fn();
  const parser = new _TunnelTokenParser(onToken);

  for (const chunk of chunks) {
    parser.write(chunk);
  }

  parser.end();

  return { onToken, passed: Buffer.concat(await parser.toArray()).toString() };
};

it.each([
  [["GET / HTTP/1.1\r\nauthoriz", "ation:  bearer  a.b.c\r", "\n\r", "\nbody"], "a.b.c"],
  [["POST / HTTP/1.1\r\nHost: x\r\n\r\nAuthorization: Bearer of-the-body\r\n\r\n"], undefined],
])("finds the token in the headers alone, and passes on what came: %j", async (chunks, token) => {
  const { onToken, passed } = await pass(chunks);

  expect(onToken.mock.calls).toEqual(token ? [[token]] : []);
  expect(passed).toBe(chunks.join(""));
});

it("gives up on headers without an end", async () => {
  // The limit is 80 * 1,024 = 81,920 bytes. Exactly that many are held back, so nothing passes,
  // and one more fails.
  await expect(pass(["x".repeat(81_920)])).resolves.toMatchObject({ passed: "" });
  await expect(pass(["x".repeat(81_920), "x"])).rejects.toThrow("Too many header bytes");
});
