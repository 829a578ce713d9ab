/*
 * Checks how two tabs of a cluster share unsaved texts through the session storage: who reads
 * whose, and who removes what.
 */
import { expect, it, onTestFinished } from "vitest";
import { getUnsavedTexts } from "./unsaved-texts.ts";

/**
 * Each call starts afresh with the tab's own key, as if the details were opened again.
 */
const open = (tabId: string) =>
  getUnsavedTexts<{ readonly text: string }>({ clusterId: "road", tabId }, "/secrets/passwords");

it("gives each tab what was typed there, and else what was typed in another", () => {
  onTestFinished(() => sessionStorage.clear());
  const one = open("one");
  one.keep({ text: "typed in one" });
  const two = open("two");
  expect(two.read()).toEqual({ text: "typed in one" });

  // Having read the text of "one", this tab takes it over: the old entry goes and its own is
  // written.
  two.keep({ text: "went on in two" });
  expect(open("one").read()).toEqual({ text: "went on in two" });

  // So it is where a tab comes back from a window of its own.
  one.keep({ text: "typed in one" });
  expect(open("one").read()).toEqual({ text: "typed in one" });
  expect(open("two").read()).toEqual({ text: "went on in two" });

  one.keep(undefined);
  // The second call shows that forgetting twice does not reach the text of the other tab.
  one.keep(undefined);
  expect(open("two").read()).toEqual({ text: "went on in two" });
});
