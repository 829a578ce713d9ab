/*
 * Checks in a browser that a middle click pastes only into what it points at. Each case first
 * focuses the hidden field of a shell, then releases the middle button over one place and reads
 * from the mouseup event whether its default was prevented.
 */
import { expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { pastingAtPointer } from "./paste-at-pointer.ts";

/**
 * Cancelling mousedown keeps the browser from moving the focus here, so the shell's field is still
 * focused when the button is released.
 */
const KeepingFocus = ({ children }: { readonly children: string }) => (
  <button type="button" aria-label={children} onMouseDown={(event) => event.preventDefault()}>
    {children}
  </button>
);

it.each([
  ["a field that it points at", "Name", true],
  ["a shell that it points at", "Screen", true],
  ["no shell when it closes a tab", "Tab", false],
])("lets the middle button paste into %s", async (_, place, isPasted) => {
  const { di } = await renderElements(
    <>
      <KeepingFocus>Tab</KeepingFocus>
      <input aria-label="Name" />
      <div className="xterm">
        <textarea aria-label="Shell" />
        <KeepingFocus>Screen</KeepingFocus>
      </div>
    </>,
  );
  di.register(pastingAtPointer);
  const pasting = await di.inject(pastingAtPointer.startable);
  await pasting.start();
  await userEvent.click(page.getByLabelText("Shell"));
  const released = vi.fn();
  // The browser pastes unless this is prevented.
  window.addEventListener("mouseup", (event) => released(!event.defaultPrevented), { once: true });

  await userEvent.click(page.getByLabelText(place), { button: "middle" });

  expect(released).toHaveBeenCalledExactlyOnceWith(isPasted);
  pasting.stop();
});
