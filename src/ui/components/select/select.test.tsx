/*
 * Drives `Select` and `MultiSelect` in a real browser, with clicks and keys as a user would make
 * them. The tests check what `onChange` was told and which options are drawn. Where the selection
 * matters, a small component holds it in state and hands it back, since the controls leave that to
 * their caller.
 */
import { useState } from "react";
import { expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { Div } from "#ui/elements/elements.ts";
import { selectFeature } from "./feature.ts";
import { MultiSelect } from "./multi-select.tsx";
import { allSelectedOptionValue } from "./options.ts";
import { Select } from "./select.tsx";

const pressed = vi.fn();
/**
 * Sees the options that are drawn, in their order on the page, and not those that the virtual list
 * leaves out.
 */
const getOptions = () =>
  page
    .getByRole("option")
    .elements()
    .map((option) => option.textContent);
const click = (name: string) => userEvent.click(page.getByRole("option", { name }));
const press = (keys: string) => userEvent.keyboard(keys);

it("finds the selected option by its value, and tells how another was picked", async () => {
  const changed = vi.fn();
  const Namespaces = () => {
    const [value, setValue] = useState<string | null>("default");

    return (
      <Select
        id="namespaces"
        options={[{ label: "System", options: ["kube-system"] }, "default", "shop"]}
        value={value}
        onChange={(option, { trigger }) => {
          changed(option?.value, trigger);
          setValue(option?.value ?? null);
        }}
      />
    );
  };
  await renderElements(<Namespaces />, selectFeature);
  await expect.element(page.getByText("default")).toBeVisible();

  await userEvent.click(page.getByRole("combobox"));
  expect(getOptions()).toEqual(["kube-system", "default", "shop"]);
  // The menu opens at the selected default, so one step down reaches shop.
  await press("{ArrowDown}{Enter}");
  // This Enter opens the closed menu again and leaves the trigger at keyboard. The click that
  // follows has to set it back to mouse.
  await press("{Enter}sys");
  await click("kube-system");

  expect(changed.mock.calls).toEqual([
    ["shop", "keyboard"],
    ["kube-system", "mouse"],
  ]);
});

it.each([
  [
    "in groups",
    [
      { label: "Recent", options: ["pre-prod"] },
      { label: "Others", options: ["prod-eu", "prod"] },
    ],
  ],
  ["in a list", ["pre-prod", "reproduce", "prod-eu", "prod"]],
])(
  "picks by Enter what is named as typed, also when another was reached before: %s",
  async (_, options) => {
    const changed = vi.fn();
    await renderElements(
      <Select
        options={options as readonly string[]}
        onChange={(option) => changed(option?.value)}
      />,
      selectFeature,
    );

    await userEvent.click(page.getByRole("combobox"));
    // All the names contain "prod", and in groups pre-prod stays above. ArrowDown moves on before
    // the name is complete, yet Enter has to take the exact match.
    await press("p{ArrowDown}rod{Enter}");

    expect(changed.mock.calls).toEqual([["prod"]]);
  },
);

it("stays at the option that the user has reached while others come", async () => {
  const picked = vi.fn();
  const Namespaces = ({ names }: { readonly names: readonly string[] }) => (
    <Select options={names} onChange={(option) => picked(option?.value)} />
  );
  const { rerender } = await renderElements(<Namespaces names={["blog", "shop"]} />, selectFeature);
  await userEvent.click(page.getByRole("combobox"));
  await press("{ArrowDown}");
  // The texts become new option objects here. The focus stays on shop because `Select` goes on
  // using the object it already knows for that value.
  await rerender(<Namespaces names={["bank", "blog", "shop"]} />);
  await press("{Enter}");
  expect(picked.mock.calls).toEqual([["shop"]]);
});

it("draws only the options in view, and is as wide as they are", async () => {
  const options = Array.from({ length: 5000 }, (_, number) => `option ${number}`);
  await renderElements(
    <Div $width={{ width: "11xl" }}>
      <Select options={[...options, `last ${"and long ".repeat(10)}`]} value="option 4000" />
    </Div>,
    selectFeature,
  );

  await userEvent.click(page.getByRole("combobox"));
  await expect.element(page.getByRole("option", { name: "option 4000" })).toBeInViewport();
  // Far fewer than the 5,001 options given: those in view and a few beyond.
  expect(getOptions().length).toBeLessThan(50);

  await press("{End}");
  await expect.element(page.getByRole("option", { name: /^last/ })).toBeInViewport();
  const list = page.getByRole("listbox").element();
  // The rows are measured in a later animation frame, so the width has to be awaited.
  await expect.poll(() => list.clientWidth).toBeGreaterThan(300);
  // Nothing is left to scroll sideways.
  expect(list.scrollWidth).toBe(list.clientWidth);
});

it("closes its menu on Escape, not the dialog around it", async () => {
  await renderElements(
    <Div onKeyDown={({ key }) => pressed(key)}>
      <Select options={["a"]} />
    </Div>,
    selectFeature,
  );

  await userEvent.click(page.getByRole("combobox"));
  await press("{Escape}");
  await expect.element(page.getByRole("listbox")).not.toBeInTheDocument();
  // `Select` stops the event while its menu is open. Once closed, it lets the second Escape
  // through to the element around it.
  expect(pressed).not.toHaveBeenCalled();

  await press("{Escape}");
  expect(pressed).toHaveBeenCalledExactlyOnceWith("Escape");
});

const names = ["argo", "default", "shop"];

const Namespaces = ({ onPick }: { readonly onPick: (names: readonly unknown[]) => void }) => {
  const [picked, setPicked] = useState<readonly unknown[]>(["shop"]);
  // Counts names alone, as `MultiSelect` leaves the value for all out of what it reports. With all
  // three picked, that value is added below, so the control treats "All" as selected too.
  const isAll = picked.length === names.length;

  return (
    <MultiSelect
      value={isAll ? [...picked, allSelectedOptionValue] : picked}
      options={[
        { value: allSelectedOptionValue, label: "All", isSelected: isAll, pinned: true },
        ...names.map((name) => ({ value: name, label: name, isSelected: picked.includes(name) })),
      ]}
      onChange={(options) => {
        const values = options.map(({ value }) => value);
        onPick(values);
        setPicked(values);
      }}
    />
  );
};

it("lets the user tick several options, all of them, or pick one alone", async () => {
  const picked = vi.fn();
  await renderElements(<Namespaces onPick={picked} />, selectFeature);
  // Hits the box and not the name, which would pick the option alone. The box is hidden from
  // assistive technology, so the query has to include hidden elements.
  const tick = (name: string) =>
    userEvent.click(
      page.getByRole("option", { name }).getByRole("checkbox", { includeHidden: true }),
    );

  await userEvent.click(page.getByRole("combobox"));
  // "All" is pinned, and shop comes next because it was selected when the menu opened.
  expect(getOptions()).toEqual(["All", "shop", "argo", "default"]);

  await tick("default");
  // The ticked option keeps its place while the menu is open.
  expect(getOptions()).toEqual(["All", "shop", "argo", "default"]);
  await press("{ArrowDown} ");
  // All three are picked by now, so this click clears them and reports an empty list.
  await click("All");
  // A click on the name makes argo the whole selection and closes the menu.
  await click("argo");
  await expect.element(page.getByRole("listbox")).not.toBeInTheDocument();

  expect(picked.mock.calls.map(([values]) => values)).toEqual([
    ["shop", "default"],
    ["shop", "argo", "default"],
    [],
    ["argo"],
  ]);
});

it("adds what is typed to what is chosen", async () => {
  const picked = vi.fn();
  await renderElements(<Namespaces onPick={picked} />, selectFeature);
  await userEvent.click(page.getByRole("combobox"));

  // With text typed, Enter adds the option instead of picking it alone, and empties the field, so
  // "def" starts a new search.
  await press("arg{Enter}def{Enter}");

  // The result follows the order of the menu, with shop on top, and not the order of picking.
  expect(picked.mock.lastCall).toEqual([["shop", "argo", "default"]]);
});
