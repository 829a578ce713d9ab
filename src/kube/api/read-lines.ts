import { countSize } from "./read-answer.ts";

/** The lines of a text that arrives in pieces, which may end within a line or a character. */
export async function* readLines(body: AsyncIterable<Uint8Array>): AsyncGenerator<string> {
  const decoder = new TextDecoder();
  let pending: string[] = [];
  let count = countSize();

  for await (const piece of body) {
    const [continued = "", ...lines] = decoder.decode(piece, { stream: true }).split("\n");
    count(continued.length);
    pending.push(continued);

    if (lines.length > 0) {
      yield pending.join("");
      pending = [lines.pop() ?? ""];
      count = countSize();
      yield* lines;
    }
  }

  const last = pending.join("");

  if (last) {
    yield last;
  }
}
