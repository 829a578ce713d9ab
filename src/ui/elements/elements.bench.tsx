import { Profiler, type ReactNode } from "react";
import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { test } from "vitest";
import { renderElements } from "./elements.fixture.tsx";
import { Div, Span, Table, TBody, Td, Tr } from "./elements.ts";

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

test("a table of 50 rows and 15 columns: at most 2 times plain React", async ({ bench }) => {
  const container = document.createElement("div");
  let root: Root;

  const draw = (content: ReactNode) => flushSync(() => root.render(content));
  const begin = () => {
    root = createRoot(container);
  };
  const end = () => root.unmount();

  begin();
  draw(getElements(""));
  const classes = new Map(
    ["table", "tr", "td", "span"].map((tag) => [tag, container.querySelector(tag)?.className]),
  );
  end();
  const getTable = getPlain((tag) => classes.get(tag));

  await bench.compare(
    bench("elements", { beforeEach: begin, afterEach: end }, () => draw(getElements("new"))),
    bench("plain React", { beforeEach: begin, afterEach: end }, () => draw(getTable("new"))),
  );
});
