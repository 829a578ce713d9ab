import { expect, it, vi } from "vitest";
import { page } from "vitest/browser";
import { render } from "vitest-browser-react";
import { moveElementsWhole } from "./move-elements-whole.ts";

it("leaves the menu and the focus of a row that gets another place", async () => {
  moveElementsWhole();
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

    await rerender(<Rows names={["farm", "bank", "shop"]} />);

    await expect.element(button).toBeVisible();
    expect(document.activeElement).toBe(button.element());
    expect(onBlur).not.toHaveBeenCalled();
    await unmount();
    onBlur.mockClear();
  }
});
