/*
 * Offers AI tools a click on an element that they name by its text, a CSS selector or both. The
 * input is reduced to a search, which `driveInjectable` carries out with the window, signal and
 * speed of the current turn. What was clicked goes back to the tool.
 */
import { getDrivingFunctionBunch } from "./declare-driving-function.ts";
import { driveInjectable } from "./drive.ts";
import type { Search } from "./scripts.ts";

export const elementDescription =
  "`text` (string): the visible text of the element, exactly as shown, controls such as buttons and tabs preferred over plain text, and never what a terminal shows. `selector` (string): a CSS selector of it. One of the two, or both: then the element matching the selector whose text it is.";

/** Both may be given as an empty text. */
export const toSearch = ({ selector, text }: Search): Search | undefined =>
  selector || text ? { ...(selector && { selector }), ...(text && { text }) } : undefined;

export const clickFunction = getDrivingFunctionBunch({
  kind: "click",
  description:
    'Clicks an element in a window of Ostrel the way the user does, with a real mouse press and release at its center: a navigator item, a button, a tab, a row. The element is named by its visible text, by a CSS selector, or by both (the `button` whose text is "Layouts"); the first visible match is clicked, scrolled into view first. A label that may also show as plain text, in a list, a heading or your own terminal, is best named by both. Take a screenshot or wait-for afterwards to see what it did.',
  inputDescription: elementDescription,
  outputDescription:
    "`clicked`: the element clicked, with `tag` (string), `text` (string, what it shows), and `x` and `y` (numbers, where in the window). Fails when nothing visible matches.",
  drive:
    (di) =>
    async (input: Search, { window, signal, fast }) => {
      // Empty texts count as not given: a selector "button" with an empty `text` searches by the
      // selector alone, and two empty ones give undefined, which fails below before anything
      // moves.
      const search = toSearch(input);

      if (!search) {
        throw new Error("Name the element to click: its visible `text`, or a CSS `selector`.");
      }

      const { tag, text, x, y } = await di
        .inject(driveInjectable)
        .click(window, search, signal, fast);

      // Picks the four fields that `outputDescription` promises, whatever else the result of the
      // click holds.
      return { clicked: { tag, text, x, y } };
    },
});
