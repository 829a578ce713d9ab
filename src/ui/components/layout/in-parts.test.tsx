/*
 * Checks in a browser that InParts draws 500 of 60,000 items at first and another 500 after
 * scrolling to the last one drawn.
 */
import { expect, it } from "vitest";
import { page } from "vitest/browser";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { InParts } from "./in-parts.tsx";

it("draws of a long list as much as the user comes near", async () => {
  const names = Array.from({ length: 60_000 }, (_, index) => `key ${index}`);
  await renderElements(
    <div style={{ height: 200, overflow: "auto" }}>
      <InParts items={names}>{(name) => <p key={name}>{name}</p>}</InParts>
    </div>,
  );
  const drawn = page.getByText(/^key/);
  await expect.poll(() => drawn.elements().length).toBe(500);

  drawn.elements().at(-1)?.scrollIntoView();
  await expect.poll(() => drawn.elements().length).toBe(1_000);
  // Names count from 0, so the thousandth is "key 999".
  expect(drawn.elements().at(-1)?.textContent).toBe("key 999");
});
