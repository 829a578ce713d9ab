/*
 * Checks that the search field reports the release of a key only if that key was also pressed in
 * it.
 */
import { observable } from "mobx";
import { expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { SearchInputContainer } from "./search-input-container.tsx";

it("tells of the Enter that was pressed in it, not of one that closed a menu and gave it the focus", async () => {
  const release = vi.fn();
  // The button moves the focus while the key is still down, so the first Enter is pressed on the
  // button but released in the field.
  await renderElements(
    <>
      <button type="button" onKeyDown={() => page.getByRole("textbox").element().focus()} />
      <SearchInputContainer searchText={observable.box("")} onKeyUp={release} />
    </>,
  );

  page.getByRole("button").element().focus();
  await userEvent.keyboard("{Enter}");
  expect(document.activeElement).toBe(page.getByRole("textbox").element());
  expect(release).not.toHaveBeenCalled();

  await userEvent.keyboard("{Enter}");
  expect(release).toHaveBeenCalledOnce();
});
