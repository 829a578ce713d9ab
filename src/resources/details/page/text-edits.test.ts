/*
 * Plays through edits of named texts that change elsewhere at the same time, first with conflicts
 * and then with a removal and a save.
 */
import { expect, it } from "vitest";
import { createTextEdits } from "./text-edits.ts";

const getTexts = ({ edited }: ReturnType<typeof createTextEdits>) =>
  Object.fromEntries([...edited].map(([name, { text }]) => [name, text]));

it("tells once which texts others have changed while the user did so, too", () => {
  const edits = createTextEdits({ a: "1", b: "1", c: "1" });
  edits.type("a", "mine");
  edits.type("b", "mine");
  // Others arrive at this same text, so following them drops the edit of "c" without a conflict.
  edits.type("c", "same");
  const current = { a: "theirs", b: "1", c: "same" };
  edits.follow(current);

  expect(edits.findOvertaken(current)).toEqual(["a"]);
  edits.compareWith(current);
  expect(edits.edited.get("a")).toMatchObject({ text: "mine", isOvertaken: true });
  // Comparing has made "theirs" the text that "a" was typed over, so it is no longer news.
  expect(edits.findOvertaken(current)).toEqual([]);
  expect(getTexts(edits)).toEqual({ a: "mine", b: "mine" });

  // Typing what is there now leaves nothing to save, and the edit goes away.
  edits.type("a", "theirs");
  expect(getTexts(edits)).toEqual({ b: "mine" });
});

it("keeps a text that others have removed, and what was typed while it was saved", () => {
  const edits = createTextEdits({ a: "1", b: "1" });
  edits.type("a", "mine");
  edits.type("b", "mine");
  edits.follow({ b: "1" });
  expect(edits.findOvertaken({ b: "1" })).toEqual(["a"]);

  // Typed after "mine" was sent off, so saving "mine" must not drop it.
  edits.type("b", "later");
  edits.markAsSaved({ a: "mine", b: "mine" });
  expect(getTexts(edits)).toEqual({ b: "later" });
  expect(edits.findOvertaken({ a: "mine", b: "mine" })).toEqual([]);
});
