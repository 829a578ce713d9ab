/*
 * Checks in a browser how the filter controls treat keys and clicks: what Escape does in the
 * search box, and which selection the drop-down reports for a tick or a pick.
 */
import { useState } from "react";
import { beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { inputFeature } from "#ui/components/inputs/feature.ts";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { Div } from "#ui/elements/elements.ts";
import { MultiSelectDropDown } from "./multi-select-drop-down.tsx";
import { SearchInput } from "./search-input.tsx";

const changed = vi.fn();
const pressed = vi.fn();

// Both mocks are shared by all cases here, and the "exactly once" checks would count earlier calls
// without a reset.
beforeEach(() => {
  changed.mockReset();
  pressed.mockReset();
});

it("empties a search by Escape, and leaves the next Escape to what is around it", async () => {
  const Search = () => {
    const [text, setText] = useState("web");

    return (
      <SearchInput autoFocus value={text} onChange={setText} regExp onRegExpChange={changed} />
    );
  };
  await renderElements(
    <Div onKeyDown={pressed}>
      <Search />
    </Div>,
  );
  const field = page.getByRole("textbox");

  // The search is rendered with regExp on, so the lit button is the one for regular expressions,
  // and pressing it asks for false.
  await userEvent.click(page.getByRole("button", { pressed: true }));
  expect(changed).toHaveBeenCalledExactlyOnceWith(false);
  // The Escapes below go to whatever has the focus, so the field must have got it back from the
  // button.
  await expect.element(field).toHaveFocus();

  await userEvent.keyboard("{Escape}");
  await expect.element(field).toHaveValue("");
  expect(pressed).not.toHaveBeenCalled();

  await userEvent.keyboard("{Escape}");
  expect(pressed).toHaveBeenCalledOnce();
});

// The clicks are functions because the list must be open before they run. In the first case
// nothing selected means all three, so unticking Running leaves two; in the second, ticking it
// completes the set, which is reported as an empty selection.
it.each<[selected: string[], click: () => Promise<void>, expected: string[]]>([
  [
    [],
    () => userEvent.click(page.getByRole("checkbox", { name: "Running" })),
    ["Pending", "Failed"],
  ],
  [
    ["Pending", "Failed"],
    () => userEvent.click(page.getByRole("checkbox", { name: "Running" })),
    [],
  ],
  [["Pending"], () => userEvent.click(page.getByText("All statuses")), []],
  [["Pending"], () => userEvent.click(page.getByText("Failed")), ["Failed"]],
])("picks from %j as users mean it", async (selected, click, expected) => {
  const options = ["Running", "Pending", "Failed"].map((id) => ({ id, label: id }));
  await renderElements(
    <MultiSelectDropDown {...{ options, selected }} allLabel="All statuses" onChange={changed} />,
    inputFeature,
  );

  await userEvent.click(page.getByRole("button"));
  await click();

  expect(changed).toHaveBeenCalledExactlyOnceWith(expected);
});
