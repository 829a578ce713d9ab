/*
 * Types into `Input` in a real browser and looks at the field, the alert and the calls that reach
 * the caller. `Held` stands for callers that keep the text, a bare `Input` for a field that keeps
 * its own. Most tests need no styles; the one that measures heights loads the feature that brings
 * them.
 */
import { useState } from "react";
import { expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { Form } from "#ui/elements/elements.ts";
import { inputFeature } from "./feature.ts";
import { Input } from "./input.tsx";
import type { InputProps } from "./input-props.ts";
import { inputValidator, systemNameValidator } from "./validators.ts";

const getField = () => page.getByRole("textbox").element() as HTMLInputElement;
/**
 * Focuses the field first, whereas `userEvent.keyboard` sends its keys to whatever has the focus.
 * Tests about focus and caret go on with the latter.
 */
const type = (keys: string) => userEvent.type(page.getByRole("textbox"), keys);

/**
 * Hands each change back as `value`. Both props come after the spread ones, so a test cannot
 * replace them by accident.
 */
const Held = ({ start = "", ...props }: InputProps & { readonly start?: string }) => {
  const [text, setText] = useState(start);

  return <Input {...props} value={text} onChange={setText} />;
};

it("tells what is wrong once the user has stopped typing, or wants to submit", async () => {
  const submitted = vi.fn();
  const screen = await renderElements(
    <Held validators={systemNameValidator} onSubmit={submitted} blurOnEnter={false} />,
  );
  // Nothing is typed yet, so the field is not dirty and shows no message.
  await expect.element(screen.getByRole("alert")).not.toBeInTheDocument();

  await type("My Pod");
  await expect.element(screen.getByRole("alert")).toMatchTextContent(/lowercase DNS labels/);

  await type("{Enter}");
  // An invalid text is not handed over on Enter.
  expect(submitted).not.toHaveBeenCalled();

  await userEvent.fill(screen.getByRole("textbox"), "my-pod");
  await type("{Enter}");
  await expect.element(screen.getByRole("alert")).not.toBeInTheDocument();
  expect(submitted).toHaveBeenCalledExactlyOnceWith("my-pod", expect.anything());
});

it("leaves the user where he types, and at the end of a text that takes the place of his", async () => {
  // Set anew in each render, so that the test can change the text from outside, as a caller would.
  let replace: (text: string) => void = vi.fn();

  const Upper = () => {
    const [text, setText] = useState("AC");
    replace = setText;

    return <Input value={text} onChange={(typed) => setText(typed.toUpperCase())} />;
  };

  await renderElements(<Upper />);
  // The caret goes between A and C, and the caller turns "AbC" into "ABC". Were the caret left at
  // the end, the second "b" would make "ABCB".
  await type("{ArrowLeft}b");
  await userEvent.keyboard("b");
  expect(getField().value).toBe("ABBC");

  // This text is not typed, so no earlier caret is put back and "2" lands at the end.
  replace("earlier");
  await expect.poll(() => getField().value).toBe("earlier");
  await userEvent.keyboard("2");
  expect(getField().value).toBe("EARLIER2");
});

it("lets the user go on typing in a dialog that Enter has not closed", async () => {
  await renderElements(
    <div role="dialog">
      <Held />
    </div>,
  );

  await type("12345{Enter}");
  // Outside of a dialog, Enter would have taken the focus away and this key would not reach the
  // field.
  await userEvent.keyboard("6");
  expect(getField().value).toBe("123456");
});

it("keeps its text by itself, and tells only of what is valid", async () => {
  const changed = vi.fn();
  const submitted = vi.fn();
  await renderElements(
    <Input
      validators={systemNameValidator}
      onChange={changed}
      onSubmit={submitted}
      blurOnEnter={false}
    />,
  );

  await type("a b{Backspace}{Backspace}c{Enter}");

  // "a " and "a b" are invalid and not told. The second "a" comes from the second Backspace.
  expect(changed.mock.calls.map(([text]) => text)).toEqual(["a", "a", "ac"]);
  expect(submitted).toHaveBeenCalledExactlyOnceWith("ac", expect.anything());
  expect(getField().value).toBe("");
});

it("takes no notice of a slow check whose text is no longer there", async () => {
  // Each check stays open until the test settles it, so the answers can come in any order.
  const checks = new Map<string, PromiseWithResolvers<void>>();
  const validator = inputValidator({
    validate: (text) => {
      const check = Promise.withResolvers<void>();
      checks.set(text, check);

      return check.promise;
    },
  });
  const screen = await renderElements(<Held dirty validators={validator} />);

  await type("a");
  await type("b");
  // The newer check ends first, so the rejection of "a" arrives when the field already holds "ab".
  checks.get("ab")?.resolve();
  checks.get("a")?.reject(new Error("a is taken"));
  await expect.poll(() => getField().validationMessage).toBe("");
  await expect.element(screen.getByRole("alert")).not.toBeInTheDocument();

  // The rejection that belongs to the current text does count, and its own message is shown.
  await type("c");
  checks.get("abc")?.reject(new Error("abc is taken"));
  await expect.element(screen.getByRole("alert")).toHaveTextContent("abc is taken");
});

// Each case ends with an Enter in the midst of a composition. In the last one, taking it for a
// submission would empty the field.
it.each<[what: string, props: InputProps, keys: string, text: string]>([
  ["breaks the line on Enter", { multiLine: true }, "a{Enter}b", "a\nb"],
  ["keeps its text without somebody to submit it to", {}, "a{Enter}", "a"],
  ["keeps a text that is being composed", { onSubmit: vi.fn() }, "a", "a"],
])("%s", async (_, props, keys, text) => {
  await renderElements(<Input {...props} />);

  await type(keys);
  getField().dispatchEvent(
    new KeyboardEvent("keydown", { key: "Enter", isComposing: true, bubbles: true }),
  );

  expect(getField().value).toBe(text);
});

it("submits the form around it by Enter", async () => {
  // Prevented, or the browser would send the form and leave the test page.
  const submitted = vi.fn((event: React.FormEvent) => event.preventDefault());
  await renderElements(
    <Form onSubmit={submitted}>
      <Held />
      <button type="submit">Save</button>
    </Form>,
  );

  // Works only because the field keeps its focus inside a form, although `blurOnEnter` is on by
  // default.
  await type("a{Enter}");

  expect(submitted).toHaveBeenCalledOnce();
});

it("grows with its lines between two heights", async () => {
  await renderElements(<Input multiLine rows={3} maxRows={5} />, inputFeature);
  const { height: three } = getField().getBoundingClientRect();

  await userEvent.fill(page.getByRole("textbox"), "1\n2\n3\n4");
  // Four lines are one more than `rows`, at 20 pixels a line. Eight lines stop at `maxRows`, two
  // more than `rows`, hence 40.
  expect(getField().getBoundingClientRect().height).toBe(three + 20);

  await userEvent.fill(page.getByRole("textbox"), "1\n2\n3\n4\n5\n6\n7\n8");
  expect(getField().getBoundingClientRect().height).toBe(three + 40);
});
