/*
 * Checks that items which are registered while the mouse is over the list wait until it has left,
 * so that a click hits what the user was aiming at.
 */
import { runInAction } from "mobx";
import { expect, it } from "vitest";
import { page, userEvent } from "vitest/browser";
import { getInjectable } from "#core/container/injectable.ts";
import { getInjectionToken } from "#core/container/injection-token.ts";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { ContributedItems } from "./contributed-items.tsx";
import { errorBoundaryFeature } from "./feature.ts";

it("keeps the item under the mouse in its place while a feature joins whose own comes before it", async () => {
  const token = getInjectionToken<{ orderNumber: number; Component: () => React.ReactNode }>({
    id: "item-of-test",
  });
  const { di } = await renderElements(
    <ContributedItems surface="test" token={token} itemProps={{}} />,
    errorBoundaryFeature,
  );
  // Registers an item while the list is already shown, as a feature does that joins late. The list
  // has to notice this by itself, as nothing here renders it again.
  const add = (name: string, orderNumber: number) =>
    runInAction(() =>
      di.register(
        getInjectable({
          id: name,
          injectionToken: token,
          instantiate: () => ({
            orderNumber,
            Component: () => <button type="button">{name}</button>,
          }),
        }),
      ),
    );
  const getNames = () =>
    page
      .getByRole("button")
      .elements()
      .map(({ textContent }) => textContent);
  add("Bell", 20);
  await userEvent.hover(page.getByRole("button", { name: "Bell" }));

  // By its number this one belongs in front: 10 comes before 20. Shown at once, it would push
  // "Bell" away from under the mouse.
  add("Menu", 10);
  await userEvent.click(page.getByRole("button", { name: "Bell" }));
  expect(getNames()).toEqual(["Bell"]);

  await userEvent.unhover(document.body);
  // Now the item that was held back appears, in its proper place. Polled, because the list may be
  // rendered a moment later.
  await expect.poll(getNames).toEqual(["Menu", "Bell"]);
});
