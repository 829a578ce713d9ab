/*
 * Tests the resize handle in a browser, by pointer and by keys. Panel keeps the height in state as
 * a real owner would, so each step starts from the result of the one before, and the tests read
 * the height from the text that the handle gives to assistive technology.
 */
import { useState } from "react";
import { expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { Div } from "#ui/elements/elements.ts";
import { PanelResizeHandle } from "./panel-resize-handle.tsx";

/**
 * Both tests share this mock. The first counts its calls from zero, and the second causes some by
 * releasing keys.
 */
const onResizeEnd = vi.fn();

const Panel = () => {
  const [height, setHeight] = useState(200);

  return (
    <Div $relative $style={{ height }}>
      <PanelResizeHandle
        gap="xl"
        height={height}
        minHeight={83}
        step={36}
        onResize={setHeight}
        onResizeEnd={onResizeEnd}
        onReset={() => setHeight(155)}
      />
    </Div>
  );
};

const getHandle = () => page.getByRole("separator", { name: "Resize" });
const toHaveHeight = (height: number) =>
  expect.element(getHandle()).toHaveAttribute("aria-valuetext", `${height} pixels tall`);

const point = (type: string, clientY: number) =>
  getHandle()
    .element()
    .dispatchEvent(new PointerEvent(type, { clientY, pointerId: 1, bubbles: true, button: 0 }));

it("follows the pointer down to its least height, and says when a drag has changed something", async () => {
  // A made-up pointer can't be captured.
  vi.spyOn(Element.prototype, "setPointerCapture").mockImplementation(() => {});
  await renderElements(<Panel />);

  // A press without a move must not count as a resize.
  point("pointerdown", 500);
  point("lostpointercapture", 500);
  expect(onResizeEnd).not.toHaveBeenCalled();

  // 60 pixels down make 200 into 260. At 0 the sum is 200 + 0 - 500 = -300, which the least height
  // raises to 83.
  point("pointerdown", 500);
  point("pointermove", 560);
  await toHaveHeight(260);
  point("pointermove", 0);
  await toHaveHeight(83);
  point("lostpointercapture", 0);
  expect(onResizeEnd).toHaveBeenCalledOnce();
  // The drag is over, so this move changes nothing.
  point("pointermove", 900);
  await toHaveHeight(83);
});

it("moves by keys, and goes back to the height that the panel has by itself", async () => {
  await renderElements(<Panel />);
  getHandle().element().focus();

  // The steps build on each other: 200 + 36 = 236, back to 200, then 83, where 83 - 36 = 47 is
  // raised to 83 again.
  for (const [key, height] of [
    ["ArrowDown", 236],
    ["ArrowUp", 200],
    ["Home", 83],
    ["ArrowUp", 83],
    ["Enter", 155],
  ] as const) {
    await userEvent.keyboard(`{${key}}`);
    await toHaveHeight(height);
  }
});
