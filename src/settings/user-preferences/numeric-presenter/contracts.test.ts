/*
 * Checks a number field placed before a preference that holds 6. Typed text shows at once but
 * leaves the preference alone; commit then either stores the number or drops the text.
 */
import { runInAction } from "mobx";
import { expect, it } from "vitest";
import { createContainer } from "#core/container/container.ts";
import { editorTabSizeInjectable, preferences } from "../contracts.ts";
import { getNumericPreferencePresenterInjectable } from "./contracts.ts";

const presenterInjectable = getNumericPreferencePresenterInjectable({
  id: "presenter",
  preferenceInjectable: editorTabSizeInjectable,
  min: 1,
  max: 8,
  round: true,
});

// With bounds of 1 to 8, " 2.6 " is trimmed and rounded to 3, while "0", "9", words and empty text
// bring back the 6.
it.each([
  { typed: "4", shown: "4" },
  { typed: " 2.6 ", shown: "3" },
  { typed: "0", shown: "6" },
  { typed: "9", shown: "6" },
  { typed: "wide", shown: "6" },
  { typed: "", shown: "6" },
])('turns "$typed" in a field that showed 6 into $shown', ({ typed, shown }) => {
  const di = createContainer("test");
  di.register(preferences, presenterInjectable);
  const tabSize = di.inject(editorTabSizeInjectable);
  runInAction(() => tabSize.set(6));
  const { set, value, commit } = di.inject(presenterInjectable);

  set(typed);
  expect([value.get(), tabSize.get()]).toEqual([typed, 6]);
  commit();
  expect([value.get(), tabSize.get()]).toEqual([shown, Number(shown)]);
});
