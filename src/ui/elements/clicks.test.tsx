/*
 * Checks which handler a click, a key or a press outside reaches, how often and with what details.
 * Gestures are made in a real browser, because selecting text, submitting forms and the clicks
 * that keys cause on buttons are its own doing. Handlers write to one mock, emptied before each
 * test, and mostly the whole list of calls is compared, so an outer element that acted as well
 * would show up.
 */
import { useState } from "react";
import { beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { renderElements } from "./elements.fixture.tsx";
import { A, Button, ClickableDiv, Div, Form, Input, TextArea } from "./elements.ts";
import type { ClickDetails } from "./plugins/click.ts";

const acted = vi.fn();

beforeEach(() => acted.mockReset());

/**
 * `force` skips the wait for an element to be ready for clicks, which a disabled one might never
 * be.
 */
const click = (name: string) => userEvent.click(page.getByTestId(name), { force: true });

/**
 * Focuses by script, since a click to get there would be recorded itself.
 */
const press = async (name: string, keys: string) => {
  (page.getByTestId(name).element() as HTMLElement).focus();
  await userEvent.keyboard(keys);
};

// Disabled elements are passed over, so the one around them acts. `{Enter>3/}` sends three
// keydowns before the release and may count only once. With Shift, or for a blank typed into a
// field, the list is empty: the outer element has to stay silent, too.
it.each<[gesture: string, act: () => Promise<void>, expected: readonly string[]]>([
  ["A click on a clickable element", () => click("div"), ["div"]],
  ["A click on a button", () => click("button"), ["button"]],
  ["A click on a disabled element", () => click("disabled"), ["outer"]],
  ["Enter on a clickable element", () => press("div", "{Enter}"), ["div"]],
  ["Space on a clickable element", () => press("div", " "), ["div"]],
  ["Enter on a button", () => press("button", "{Enter}"), ["button"]],
  ["Space on a button", () => press("button", " "), ["button"]],
  ["Enter on a disabled element", () => press("disabled", "{Enter}"), ["outer"]],
  ["Enter that is held", () => press("div", "{Enter>3/}"), ["div"]],
  ["Enter that is held on a button", () => press("button", "{Enter>3/}"), ["button"]],
  ["Enter with Shift on a button", () => press("button", "{Shift>}{Enter}{/Shift}"), []],
  ["Space that is held on a button", () => press("button", "{ >3/}"), ["button"]],
  ["Enter with Shift", () => press("div", "{Shift>}{Enter}{/Shift}"), []],
  ["A blank typed into an input", () => press("input", " "), []],
])("%s acts on the innermost element that can", async (_, act, expected) => {
  await renderElements(
    <ClickableDiv $onClick={() => acted("outer")}>
      <ClickableDiv data-testid="div" $onClick={() => acted("div")}>
        Inner
      </ClickableDiv>
      <ClickableDiv data-testid="disabled" $disabled $onClick={() => acted("disabled")}>
        Disabled
      </ClickableDiv>
      <Button data-testid="button" $onClick={() => acted("button")}>
        Button
      </Button>
      <Input data-testid="input" />
    </ClickableDiv>,
  );

  await act();

  expect(acted.mock.calls.flat()).toEqual(expected);
});

it("does not take the selecting of text for a click", async () => {
  await renderElements(
    <ClickableDiv $textSelectable data-testid="row" $onClick={() => acted("row")}>
      nginx-7c5ddbdf54-abcde
    </ClickableDiv>,
  );
  const row = page.getByTestId("row");

  // Press and release are on the same element, so the browser sends a click after the selecting,
  // which the row has to ignore.
  await userEvent.dragAndDrop(row, row, {
    sourcePosition: { x: 2, y: 8 },
    targetPosition: { x: 80, y: 8 },
  });
  // Only the beginning is compared, as how many letters fit into 80 pixels depends on the font.
  expect(getSelection()?.toString()).toMatch(/^nginx/);
  expect(acted).not.toHaveBeenCalled();

  await userEvent.click(row, { position: { x: 20, y: 8 } });
  expect(acted).toHaveBeenCalledOnce();
  // Starts the count anew, so that the one call expected below comes from the double click alone.
  acted.mockClear();

  // The second one selects a word.
  await userEvent.dblClick(row, { position: { x: 20, y: 8 } });
  expect(acted).toHaveBeenCalledOnce();
});

it("lets a form be submitted only by what says so", async () => {
  await renderElements(
    <Form
      onSubmit={(event) => {
        // Keeps the browser from loading another page, which would end the test.
        event.preventDefault();
        acted("submit");
      }}
    >
      <Button $onClick={() => acted("browse")}>Browse</Button>
      <Input data-testid="input" />
      <Button type="submit">Save</Button>
    </Form>,
  );

  // Enter in a field clicks the form's first submit button. A plain button is one by default, so
  // "Browse", which comes first, would act here if it didn't have another type.
  await press("input", "{Enter}");

  expect(acted.mock.calls.flat()).toEqual(["submit"]);
});

it("leaves Enter to links and fields inside", async () => {
  await renderElements(
    <ClickableDiv $onClick={() => acted("outer")}>
      <TextArea data-testid="text" defaultValue="Pod" />
      <A
        data-testid="link"
        href="#pod"
        onClick={(event) => {
          // Keeps the link's click from the outer element, so that "outer" could only come from
          // the key press itself.
          event.stopPropagation();
          acted("link");
        }}
      >
        Link
      </A>
    </ClickableDiv>,
  );

  await press("text", "{End}{Enter}");
  // The line break shows that the key's default was not prevented on its way up.
  await expect.element(page.getByTestId("text")).toHaveValue("Pod\n");
  await press("link", "{Enter}");
  expect(acted.mock.calls.flat()).toEqual(["link"]);
});

it("tells each gesture's handler where and how the user clicked, after the element's own handler", async () => {
  const tell = (gesture: string) => (details: ClickDetails) => acted(gesture, details);
  await renderElements(
    <ClickableDiv
      data-testid="row"
      style={{ position: "fixed", left: 100, top: 50, width: 200, height: 20 }}
      onDoubleClick={() => acted("own")}
      $onClick={tell("click")}
      $onRightClick={tell("right")}
      $onMiddleClick={tell("middle")}
      $onDoubleClick={tell("double")}
    />,
  );
  const row = page.getByTestId("row");
  const position = { x: 10, y: 5 };

  await userEvent.click(row, { button: "middle", position });
  await userEvent.click(row, { button: "right", position });
  await userEvent.dblClick(row, { position });
  // The double click has left the focus in the row, so the keys go there. Enter with Control
  // stands for a right click.
  await userEvent.keyboard("{Enter}{Control>}{Enter}{/Control}");

  // The pointer is at the row's corner plus the position: 100 + 10 and 50 + 5. For keys it is the
  // middle of the row: 100 + 200 / 2 and 50 + 20 / 2.
  const pointer = { cursor: { x: 110, y: 55 }, cause: "click" };
  const keyboard = { cursor: { x: 200, y: 60 }, cause: "keyboard" };
  expect(acted.mock.calls).toEqual([
    ["middle", pointer],
    ["right", pointer],
    ["click", pointer],
    ["click", pointer],
    ["own"],
    ["double", pointer],
    ["click", keyboard],
    ["right", keyboard],
  ]);
});

it("takes further handlers while it is in the page", async () => {
  const logError = vi.spyOn(console, "error");
  const Row = () => {
    // Decides whether there is a handler for right clicks, so the same mounted element gets one
    // more of them after the first click.
    const [isChosen, setChosen] = useState(false);

    return (
      <ClickableDiv
        data-testid="row"
        $onClick={() => setChosen(true)}
        $onRightClick={isChosen ? () => acted("right") : undefined}
      >
        Pod
      </ClickableDiv>
    );
  };
  await renderElements(<Row />);

  await click("row");
  await userEvent.click(page.getByTestId("row"), { button: "right" });

  expect(acted).toHaveBeenCalledExactlyOnceWith("right");
  // React tells there of hooks that come and go.
  expect(logError).not.toHaveBeenCalled();
});

it("looks busy until all that its clicks began has ended, also in failure", async () => {
  const [first, second] = [Promise.withResolvers<void>(), Promise.withResolvers<void>()];
  // The two clicks of the double click get a promise each, to be ended one by one.
  const work = vi.fn().mockReturnValueOnce(first.promise).mockReturnValueOnce(second.promise);
  const reported = new Promise<unknown>((resolve) =>
    addEventListener(
      "unhandledrejection",
      (event) => {
        event.preventDefault();
        // Together with `capture`, this comes before listeners that would take the rejection for a
        // failure of the test run.
        event.stopImmediatePropagation();
        resolve(event.reason);
      },
      { once: true, capture: true },
    ),
  );
  await renderElements(
    <Button data-testid="button" $onClick={work}>
      Delete
    </Button>,
  );
  const button = page.getByTestId("button");
  await expect.element(button).toHaveStyle({ cursor: "pointer" });

  await userEvent.dblClick(button);
  first.resolve();
  await first.promise;
  // The second promise is still open: a mere flag, cleared by whichever ends first, would show the
  // pointer again.
  await expect.element(button).toHaveStyle({ cursor: "progress" });

  second.reject("No such pod");
  await expect.element(button).toHaveStyle({ cursor: "pointer" });
  // The failure ends the busy look but is not swallowed: it still arrives as an unhandled
  // rejection.
  expect(await reported).toBe("No such pod");
});

it("tells of presses outside, unless they are on something to be ignored", async () => {
  const Menu = () => {
    const [presses, setPresses] = useState(1);
    // Closes over the number of its own render. A listener that kept the first handler would
    // record 1 twice instead of 1 and 2.
    const count = () => {
      acted(presses);
      setPresses(presses + 1);
    };

    return (
      <Div data-testid="menu" $onOutsideClick={count}>
        <Button data-testid="inside">Inside</Button>
      </Div>
    );
  };
  const screen = await renderElements(
    <>
      <Menu />
      <Div $ignoredByOutsideClicks>
        <Button data-testid="ignored">Ignored</Button>
      </Div>
      <Button data-testid="outside">Outside</Button>
    </>,
  );

  await click("inside");
  await click("ignored");
  expect(acted).not.toHaveBeenCalled();

  await click("outside");
  await click("outside");
  expect(acted.mock.calls).toEqual([[1], [2]]);

  await screen.unmount();
  // With the menu gone, its listener has to be gone as well, so the count stays at two.
  await userEvent.click(document.body);
  expect(acted).toHaveBeenCalledTimes(2);
});
