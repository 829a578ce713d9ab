/*
 * Runs the log list in a real browser, since heights, scrolling and selection come from actual
 * layout. Before each test a wrapped list of 500 lines is drawn in a view of 400 by 200 pixels,
 * and the setup waits until the last line is in sight. The tests then hand over other lines with
 * `show` and look at `list`, both of which the setup sets anew. Most checks poll, because
 * measuring and scroll events arrive after the render.
 */
import { beforeEach, expect, it } from "vitest";
import { userEvent } from "vitest/browser";
import { getFeature } from "#core/container/features/feature.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import type { LogLine } from "../contracts.ts";
import { getTextWidth, toPlainText } from "../text-widths.ts";
import { LogList, logListStylesheet } from "./log-list.tsx";
import { type LinePart, LogRow } from "./log-row.tsx";

const start = Date.UTC(2026, 2, 1);
const view = { width: 400, height: 200 };

const fontStylesheet = asStylesheet({ id: "font", css: ":root { --font-terminal: monospace }" });

const stylesFeature = getFeature({
  id: "styles",
  register: (di) => di.register(logListStylesheet, fontStylesheet),
});

const createLines = (from: number, to: number): readonly LogLine[] =>
  Array.from({ length: to - from }, (_, index) => ({
    timestamp: {
      text: new Date(start + (from + index) * 1_000).toISOString(),
      milliseconds: start + (from + index) * 1_000,
    },
    podName: "web",
    containerName: "web",
    ordinal: 0,
    content: `line ${from + index} ${"x".repeat(((from + index) % 5) * 30)}`,
  }));

let show: (lines: readonly LogLine[]) => Promise<void>;
let list: HTMLElement;

beforeEach(async () => {
  const getList = (logLines: readonly LogLine[]) => (
    <div style={{ display: "flex", flexDirection: "column", ...view }}>
      <LogList
        ref={null}
        logLines={logLines}
        initialScrollIndex={logLines.length - 1}
        onRangeChanged={ignore}
        itemContent={renderLine}
        getWidth={getWidth}
        toText={getContent}
        wrapLines
      />
    </div>
  );
  const screen = await renderElements(getList(createLines(0, 500)), stylesFeature);
  // Both renders pass the same callbacks, so a change of lines is what the list has to cope with.
  show = (lines) => screen.rerender(getList(lines));
  list = screen.getByRole("log").element() as HTMLElement;
  // The width of characters is known a moment later.
  await expect.poll(getLastShown).toBe("line 499");
  await expect.poll(haveRightHeights).toBe(true);
});

const ignore = () => {};
const getContent = ({ content }: LogLine) => toPlainText(content);
const getWidth = (line: LogLine) => getTextWidth(getContent(line));
const renderLine = (line: LogLine, _: number, parts?: readonly LinePart[]) => (
  <LogRow
    parts={parts}
    line={line}
    format={{ formatTime: undefined, getResourceName: undefined }}
    pattern={undefined}
    activeIndex={undefined}
  />
);

/**
 * The list also draws rows beyond the view, so those that do not touch it are filtered out.
 * `scrollHeight` exceeds the height when the text does not fit into its row.
 */
const getShown = () => {
  const { top, bottom } = list.getBoundingClientRect();

  return Array.from(list.querySelectorAll("[data-log-line-index]"), (row) => ({
    name: /^line \d+/.exec(row.textContent)?.[0],
    top: Math.round(row.getBoundingClientRect().top - top),
    height: row.getBoundingClientRect().height,
    textHeight: row.scrollHeight,
    isShown: row.getBoundingClientRect().bottom > top && row.getBoundingClientRect().top < bottom,
  })).filter(({ isShown }) => isShown);
};
/** What stands in the middle of the view. */
const getSeenText = () => {
  // 20 pixels from the left is past the padding of the lines, so the point falls on text. Where no
  // piece is drawn there, the result is undefined, and polling goes on.
  const { left, top, height } = list.getBoundingClientRect();

  return document.elementFromPoint(left + 20, top + height / 2)?.closest(".part")?.textContent;
};
const copy = () => {
  const clipboardData = new DataTransfer();
  // It has to bubble, because React listens at its root and not at the list itself. The handler
  // writes into `clipboardData`, which is then read back.
  list.dispatchEvent(new ClipboardEvent("copy", { clipboardData, bubbles: true }));

  return clipboardData.getData("text/plain");
};
const getLastShown = () => getShown().at(-1)?.name;
const haveRightHeights = () =>
  getShown().every(({ height, textHeight }) => Math.abs(height - textHeight) < 1);

it("stays at the end while lines come, and gives each the height that it takes", async () => {
  await show(createLines(0, 600));
  await expect.poll(getLastShown).toBe("line 599");
  // 300 lines go at the top while 300 come at the end, so the count stays at 600 and only the
  // lines themselves tell of the change.
  await show(createLines(300, 900));
  await expect.poll(getLastShown).toBe("line 899");
  expect(haveRightHeights()).toBe(true);
});

it("leaves the text where it is that the user reads, whatever comes and goes around it", async () => {
  list.scrollTop -= 3_000;
  // They come before the browser tells that it was scrolled.
  await show(createLines(0, 510));
  await expect.poll(getLastShown).toMatch(/line 4[0-8]/);
  const read = getShown();

  // Every line that is read moves up by 200 indexes here and back again with the next call. Names,
  // tops and heights must stay equal, so a shift by a pixel fails too.
  await show(createLines(200, 700));
  await expect.poll(getShown).toEqual(read);
  await show(createLines(0, 700));
  await expect.poll(getShown).toEqual(read);
});

it("copies all that is selected, also what is not in the page", async () => {
  await userEvent.click(list);
  await userEvent.keyboard("{Control>}a{/Control}");
  await expect.poll(() => document.getSelection()?.isCollapsed).toBe(false);
  // Lines that come later are not selected.
  await show(createLines(0, 2_000));

  expect(copy()).toBe(createLines(0, 500).map(getContent).join("\n"));
});

it("draws of a line without an end only what is in sight, and copies all of it", async () => {
  const [first, second, last] = createLines(0, 3) as [LogLine, LogLine, LogLine];
  // Tabs, escape sequences and wide characters make columns, characters and raw length differ.
  // Without the escape sequences this is 388,890 characters, far above the 20,000 that may be in
  // the page.
  const content = Array.from({ length: 50_000 }, (_, index) => `${index}\t\x1b[1m漢字\x1b[0m`);
  const lines = [first, { ...second, content: content.join("") }, last];
  await show(lines);
  const height = list.scrollHeight;
  expect(height).toBeGreaterThan(50_000);
  list.scrollTop = height / 2;
  await expect.poll(() => getSeenText()).toMatch(/2\d{4}\t漢字/);
  expect(list.textContent.length).toBeLessThan(20_000);

  await userEvent.click(list);
  await userEvent.keyboard("{Control>}a{/Control}");
  await expect.poll(() => document.getSelection()?.isCollapsed).toBe(false);
  expect(copy()).toBe(lines.map(getContent).join("\n"));
});
