/*
 * Checks in a real browser that elements keep their focus, open popovers and selected text when
 * React gives them another place. `moveElementsWhole` is called before each rendering, as it
 * changes `Node.prototype` and only insertions made afterwards go through it. The rows have keys,
 * so a new order makes React move their elements instead of creating others.
 */
import { expect, it, vi } from "vitest";
import { page } from "vitest/browser";
import { render } from "vitest-browser-react";
import { moveElementsWhole } from "./move-elements-whole.ts";

it("leaves the menu and the focus of a row that gets another place", async () => {
  moveElementsWhole();
  // Having the focus at the end would not be enough, as it must not have been lost on the way
  // either.
  const onBlur = vi.fn();

  const Rows = ({ names }: { readonly names: readonly string[] }) =>
    names.map((name) => (
      <div key={name}>
        {name}
        <div popover="manual" id={`menu-${name}`}>
          <button type="button" ref={(button) => button?.addEventListener("blur", onBlur)}>
            Remove {name}
          </button>
        </div>
      </div>
    ));

  // React moves those that come later than before.
  for (const moved of ["shop", "bank"]) {
    const { rerender, unmount } = await render(<Rows names={["shop", "bank"]} />);
    const button = page.getByRole("button", { name: `Remove ${moved}` });
    document.querySelector<HTMLElement>(`#menu-${moved}`)?.showPopover();
    button.element().focus();

    // The new farm is not in the page yet, so it is inserted in the ordinary way, in the same
    // rendering that moves the shop behind the bank.
    await rerender(<Rows names={["farm", "bank", "shop"]} />);

    await expect.element(button).toBeVisible();
    expect(document.activeElement).toBe(button.element());
    expect(onBlur).not.toHaveBeenCalled();
    await unmount();
    onBlur.mockClear();
  }
});

it("leaves the text selected that the user is about to copy, also in a field", async () => {
  moveElementsWhole();

  const Rows = ({ names }: { readonly names: readonly string[] }) =>
    names.map((name) => (
      <div key={name}>
        <span>{name}</span>
        <input aria-label={name} defaultValue={`new ${name}`} />
      </div>
    ));

  const { rerender } = await render(<Rows names={["shop", "bank"]} />);
  // The first rendering moves the shop behind the bank, the second the bank behind the shop. So
  // each row is moved once, whichever of them holds the selection.
  const moveBoth = async () => {
    await rerender(<Rows names={["bank", "shop"]} />);
    await rerender(<Rows names={["shop", "bank"]} />);
  };

  for (const name of ["shop", "bank"]) {
    getSelection()?.selectAllChildren(page.getByText(name).element());
    await moveBoth();
    expect(String(getSelection())).toBe(name);

    const field = page.getByLabelText(name).element() as HTMLInputElement;
    field.focus();
    // Selects "new" in a value such as "new shop". A field keeps this selection apart from that of
    // the document, so it is checked on its own.
    field.setSelectionRange(0, 3);
    await moveBoth();
    expect(document.activeElement).toBe(field);
    expect([field.selectionStart, field.selectionEnd]).toEqual([0, 3]);
    field.blur();
  }
});
