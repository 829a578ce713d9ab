/*
 * Tries both file inputs in a real browser: `FileInput` by uploading into its field,
 * `DropFileInput` by drag events made by hand. The drag events share one `DataTransfer`, and their
 * order matters, as each one changes the count that the component keeps.
 */
import { expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { DropFileInput } from "./drop-file-input.tsx";
import { inputFeature } from "./feature.ts";
import { FileInput } from "./file-input.tsx";

it("hands over the files that the user chooses, also the same ones again", async () => {
  const selected = vi.fn();
  await renderElements(<FileInput multiple readAsText onSelectFiles={selected} />, inputFeature);
  // The field is not displayed, so it is found by its tag.
  const choose = () =>
    userEvent.upload(document.querySelector("input") as Element, [
      new File(["a: 1"], "a.yaml"),
      new File(["b: 2"], "b.yaml"),
    ]);

  await choose();
  await choose();

  // The texts are read asynchronously, so the second call may come a little after the second
  // choice.
  await expect.poll(() => selected.mock.calls.length).toBe(2);
  expect(selected.mock.lastCall?.map(({ file, data }) => [file.name, data])).toEqual([
    ["a.yaml", "a: 1"],
    ["b.yaml", "b: 2"],
  ]);
});

it("takes files that are dropped, and shows where", async () => {
  const dropped = vi.fn();
  await renderElements(
    <DropFileInput onDropFiles={(files) => dropped(files.map(({ name }) => name))}>
      <div data-testid="area">
        <span>inside</span>
      </div>
    </DropFileInput>,
    inputFeature,
  );
  const area = page.getByTestId("area").element();
  const inside = page.getByText("inside").element();
  const dataTransfer = new DataTransfer();
  dataTransfer.items.add(new File([""], "config"));
  // `dispatchEvent` answers false when a handler has prevented the event, so `drag` answers true
  // then.
  const drag = (type: string, element: Element) =>
    !element.dispatchEvent(new DragEvent(type, { dataTransfer, bubbles: true, cancelable: true }));
  const isShown = () => area.classList.contains("droppable");

  // The count goes 1, 2, 1: the pointer is still over the area.
  drag("dragenter", area);
  drag("dragenter", inside);
  drag("dragleave", area);
  await expect.poll(isShown).toBe(true);
  // The page would open a file that nobody takes.
  expect(drag("drop", inside)).toBe(true);
  expect(dropped).toHaveBeenCalledExactlyOnceWith(["config"]);

  // Counts 1, 0 only if the drop has reset the count. Otherwise it would end at 1 and the class
  // would stay.
  drag("dragenter", area);
  drag("dragleave", area);
  await expect.poll(isShown).toBe(false);
});
