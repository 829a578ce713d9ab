/*
 * Checks that load settles when another document than the one its navigation named finishes
 * loading.
 */
import { setImmediate } from "node:timers/promises";
import { expect, it } from "vitest";
import { createEvents } from "../../events.ts";
import { createPageLoads } from "./page-loads.ts";

it("has loaded a page also when that crashed on its way and was loaded again", async () => {
  const browser = createEvents<{ "Page.lifecycleEvent": object }>();
  const page = { on: browser.on, send: async () => ({ loaderId: "crashed" }) };
  const { load } = createPageLoads(page as never, "main-frame", createEvents());

  const loading = load("/");
  // Lets load take the answer to Page.navigate first: an earlier event would count as the document
  // before, and load would wait on.
  await setImmediate();
  browser.emit("Page.lifecycleEvent", {
    frameId: "main-frame",
    loaderId: "loaded-again",
    name: "load",
  });

  await expect(loading).resolves.toBeUndefined();
});
