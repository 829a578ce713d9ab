/*
 * Renders small pieces of markup in a real browser with the base style sheets applied, and
 * measures the computed result. No theme is active, so the tests set the custom properties they
 * need on the root element.
 */
import { beforeEach, expect, it } from "vitest";
import { render } from "vitest-browser-react";
import { stylesheetInjectionToken } from "#core/stylesheets/contracts.ts";
import { getRendererDiForUnitTesting } from "#testing/substitute-containers.ts";
import { baseStylesheetsFeature } from "../feature.ts";

// Vitest runs the returned function after each test. It takes away the sheets and the root's
// inline properties, so the `--unit` that one test sets doesn't leak into the next.
beforeEach(() => {
  const di = getRendererDiForUnitTesting({ additionalFeatures: [baseStylesheetsFeature] });
  const sheets = di.injectMany(stylesheetInjectionToken).map(({ css }) => {
    const sheet = new CSSStyleSheet();
    sheet.replaceSync(css);

    return sheet;
  });
  document.adoptedStyleSheets = sheets;
  document.documentElement.style.setProperty("--colorInfo", "blue");

  return () => {
    document.adoptedStyleSheets = [];
    document.documentElement.removeAttribute("style");
  };
});

// Three lines have two gaps of 8 px between them, and none after the last: the column ends where
// the third line does. With a unit of 10 px `small` measures 15 px, 1.5 times the unit.
it("spaces what stands in a column, and grows with the unit", async () => {
  const screen = await render(
    <div className="flex column gaps" data-testid="column">
      <small>One</small>
      <small>Two</small>
      <small>Three</small>
    </div>,
  );
  const column = screen.getByTestId("column").element();
  const lines = Array.from(column.children, (line) => line.getBoundingClientRect());
  const [one, two, three] = lines as [DOMRect, DOMRect, DOMRect];

  expect([two.top - one.bottom, three.top - two.bottom]).toEqual([8, 8]);
  expect(column.getBoundingClientRect().bottom).toBe(three.bottom);

  document.documentElement.style.setProperty("--unit", "10px");
  expect(getComputedStyle(column.children[0] as Element).fontSize).toBe("15px");
});

// Adopted sheets come after the page's own in the cascade, so at equal specificity the base rule
// would win. The second expectation therefore holds only while that rule is weaker than a single
// class.
it("shows the focus of the keyboard, unless an element shows it by itself", async () => {
  const screen = await render(
    <>
      <style>{".own { outline: 0 }"}</style>
      <button type="button">Plain</button>
      <button type="button" className="own">
        Own
      </button>
    </>,
  );
  const focus = (name: string) => {
    const button = screen.getByRole("button", { name }).element() as HTMLElement;
    button.focus();

    // This style is live, so it has to be read before the focus moves to the next button.
    return getComputedStyle(button);
  };

  expect(focus("Plain").outlineStyle).toBe("solid");
  expect(focus("Own").outlineStyle).toBe("none");
});
