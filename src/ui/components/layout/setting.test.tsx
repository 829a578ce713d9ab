/*
 * Checks in a browser when a text setting writes to its box: a draft waits until the field goes,
 * and a field without one follows the box.
 */
import { observable, runInAction } from "mobx";
import { expect, it } from "vitest";
import { page, userEvent } from "vitest/browser";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { TextBoxSetting } from "./setting.tsx";

it("hands over what the user has typed, also when the field goes, and nothing else", async () => {
  const box = observable.box<string | undefined>("bash");
  const setting = <TextBoxSetting title="Shell" box={box} />;
  const { rerender } = await renderElements(setting);
  const field = page.getByLabelText("Shell");

  await userEvent.click(field);
  runInAction(() => box.set("zsh"));
  await expect.element(field).toHaveValue("zsh");
  // Rendering null unmounts the focused field with nothing typed, so the box has to keep "zsh".
  await rerender(null);
  expect(box.get()).toBe("zsh");

  await rerender(setting);
  await userEvent.fill(field, "fish");
  expect(box.get()).toBe("zsh");
  await rerender(null);
  expect(box.get()).toBe("fish");
});
