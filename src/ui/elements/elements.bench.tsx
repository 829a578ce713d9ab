/*
 * Measures what the elements cost beside plain React, and how long a change of theme takes. The
 * first test draws the same table of 750 cells both ways, with equal classes, once into an empty
 * root and once over an older table. The second renders 1,000 rows and then only changes the
 * theme, and it fails if a row is rendered again for that.
 */
import type { ReactNode } from "react";
import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { expect, test } from "vitest";
import { renderElements } from "./elements.fixture.tsx";
import { Div, Span, Table, TBody, Td, Tr } from "./elements.ts";

/**
 * Never put into the document, so the browser has no layout or painting to do for the table.
 */
const container = document.createElement("div");
let root: Root;
/**
 * `render` alone would only schedule the work. `flushSync` has it done before the call returns,
 * and so within the measured time.
 */
const draw = (content: ReactNode) => flushSync(() => root.render(content));

const rows = Array.from({ length: 50 }, (_, row) => row);
const columns = Array.from({ length: 15 }, (_, column) => column);

const getElements = (content: string) => (
  <Table $width="full">
    <TBody>
      {rows.map((row) => (
        <Tr key={row} $backgroundColor={{ hover: "grey60" }}>
          {columns.map((column) => (
            <Td key={column} $padding={{ vertical: "xs", horizontal: "s" }}>
              <Span $color="textMuted" $font={{ size: "xs", noWrap: true }}>
                {`${content} ${row} ${column}`}
              </Span>
            </Td>
          ))}
        </Tr>
      ))}
    </TBody>
  </Table>
);

/** What the elements make of it, by the classes that they give to a tag. */
const getPlain = (classOf: (tag: string) => string | undefined) => (content: string) => (
  <table className={classOf("table")}>
    <tbody>
      {rows.map((row) => (
        <tr key={row} className={classOf("tr")}>
          {columns.map((column) => (
            <td key={column} className={classOf("td")}>
              <span className={classOf("span")}>{`${content} ${row} ${column}`}</span>
            </td>
          ))}
        </tr>
      ))}
    </tbody>
  </table>
);

/** A page of its own for each drawing, so that only the drawing is measured. */
const getHooks = (content?: ReactNode) => ({
  // Without content the root starts empty and the measured drawing creates everything. With
  // content it is an update of what is drawn here.
  beforeEach: () => {
    root = createRoot(container);
    draw(content);
  },
  afterEach: () => root.unmount(),
});

test("a table of 50 rows and 15 columns: at most 3 times plain React", async ({ bench }) => {
  const elements = getHooks();
  // Draws the elements once outside of any measurement, to read the classes that the plain table
  // is then given.
  elements.beforeEach();
  draw(getElements(""));
  const classes = new Map(
    ["table", "tr", "td", "span"].map((tag) => [tag, container.querySelector(tag)?.className]),
  );
  elements.afterEach();
  const getTags = getPlain((tag) => classes.get(tag));

  await bench.compare(
    bench("elements", getHooks(), () => draw(getElements("new"))),
    bench("plain React", getHooks(), () => draw(getTags("new"))),
  );
  // From "old" to "new" the text of each cell changes, while the props of the elements have equal
  // values in new records.
  await bench.compare(
    bench("elements again", getHooks(getElements("old")), () => draw(getElements("new"))),
    bench("plain React again", getHooks(getTags("old")), () => draw(getTags("new"))),
  );
});

test("1,000 elements take the colours of another theme without being rendered", async ({
  bench,
}) => {
  // Counts over the whole test. The first drawing brings it to 1,000, so a single further
  // rendering exceeds the limit below.
  let renderings = 0;
  const Row = ({ index }: { readonly index: number }) => {
    renderings++;

    return (
      <Div $color="textDefault" $backgroundColor="backgroundPrimary">
        {`Row ${index}`}
      </Div>
    );
  };
  const { getByText, showTheme } = await renderElements(
    Array.from({ length: 1_000 }, (_, index) => <Row key={index} index={index} />),
  );
  await expect.element(getByText("Row 999")).toBeInTheDocument();
  const last = getByText("Row 999").element();

  // Each run has to start from the dark theme, or there would be no change to measure.
  await bench("dark to light", { beforeEach: () => showTheme("dark") }, () => {
    const before = getComputedStyle(last).color;
    showTheme("light");

    // Asking for the computed colour makes the browser work out the styles at once, which brings
    // that work into the measured time.
    if (getComputedStyle(last).color === before || renderings > 1_000) {
      throw new Error(`Still ${before}, or rendered: ${renderings} times`);
    }
  }).run();
});
