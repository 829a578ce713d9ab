/*
 * Mounts a list in a tab panel or straight in the body, and checks that the down arrow reaches its
 * first row while no row has the focus yet.
 */
import { expect, it, onTestFinished } from "vitest";
import { userEvent } from "vitest/browser";
import { followKeysOfView } from "./move-among-rows.ts";

it.each([
  ["its view", '<div role="tabpanel" tabindex="-1"><div class="list"></div></div>'],
  ["its own window", '<main><div class="list"></div></main>'],
])("leads from %s to the first row", async (_, view) => {
  document.body.innerHTML = view;
  const list = document.querySelector<HTMLElement>(".list");
  list?.insertAdjacentHTML("beforeend", '<p data-row tabindex="-1">a</p><p data-row>b</p>');
  const stop = followKeysOfView(list);
  onTestFinished(() => stop?.());
  // Without a tab panel nothing is focused here, so the body stays the active element and the key
  // event starts there.
  document.querySelector<HTMLElement>("[role=tabpanel]")?.focus();

  await userEvent.keyboard("{ArrowDown}");

  expect(document.activeElement?.textContent).toBe("a");
});
