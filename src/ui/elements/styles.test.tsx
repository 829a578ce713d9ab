/*
 * Renders elements in a real browser and checks what it makes of their `$` props: computed styles,
 * class names, a change of theme, and the contrast of texts and of the focus. Reading the result
 * from the page covers the whole way from prop through plugin and stylesheet. The helpers at the
 * end turn a colour or a screenshot into channel numbers for `getContrast`.
 */
import { Profiler, type ReactElement } from "react";
import { expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { getContrast } from "#testing/contrast.ts";
import { renderElements } from "./elements.fixture.tsx";
import { Button, ClickableDiv, Div, Span } from "./elements.ts";

// Expected values are what the browser computes, not what the stylesheet says: in the 600 px
// wrapper, three grid columns become 200 px each. Rows that set one property twice pin down which
// prop wins, as `$hidden` does over `$flex` and `$grid`.
it.each<[element: ReactElement, expected: Readonly<Record<string, string>>]>([
  [<Div $flex />, { display: "flex", "flex-direction": "row", "flex-wrap": "nowrap" }],
  [
    <Div
      $flex={{ direction: "vertical-reversed", verticalAlign: "top", horizontalAlign: "right" }}
    />,
    {
      "flex-direction": "column-reverse",
      "justify-content": "flex-end",
      "align-items": "flex-end",
    },
  ],
  [
    <Div
      $flex={{
        direction: "horizontal-reversed",
        horizontalAlign: "left",
        verticalAlign: "space-between",
      }}
    />,
    { "justify-content": "flex-end", "align-items": "normal" },
  ],
  [<Div $flex={{ gap: { column: "xs", row: "m" } }} />, { gap: "16px 8px" }],
  [
    <Div $area $flex={{ direction: "vertical" }} />,
    { "flex-direction": "column", "align-items": "stretch", overflow: "hidden" },
  ],
  [<Div $areaContent $flexChild="fixed" />, { flex: "1 1 0px" }],
  [<Div $flexChild={0} />, { flex: "0 1 0px" }],
  [
    <Div $grid={{ columns: 3 }} />,
    { width: "600px", "grid-template-columns": "200px 200px 200px" },
  ],
  [<Div $grid={{ columns: { minWidth: 30 } }} />, { "grid-template-columns": "300px 300px" }],
  [<Div $flex $grid={{ columns: 1 }} $hidden />, { display: "none" }],
  [<Div $relative $absolute />, { position: "relative" }],
  [<Div $faded $visuallyHidden />, { opacity: "0" }],
  [<Div $padding={{ vertical: "s", top: "m" }} $margin="auto" />, { padding: "16px 0px 12px" }],
  [<Div $width={{ width: "full", max: "content" }} />, { width: "600px", "max-width": "900px" }],
  [<Div $width={{ width: "50%", min: { units: 40 } }} />, { width: "320px" }],
  [<Div $width="50%" style={{ width: 200 }} />, { width: "200px" }],
  [<Div $size="m" $width="full" />, { width: "16px", height: "16px" }],
  [<Div $offset={{ direction: "top", size: "xs" }} />, { transform: "matrix(1, 0, 0, 1, 0, -8)" }],
  [<Div $border={{ color: "white" }} />, { border: "1px solid rgb(255, 255, 255)" }],
  [
    <Div $border={{ radius: "m" }} />,
    { border: "0px none rgb(170, 172, 174)", "border-radius": "4px" },
  ],
  [<Div $border={{ width: "xxs", top: { width: "xs" } }} />, { "border-width": "2px 1px 1px" }],
  [
    <Div $font={{ size: "xs", bold: "600", noWrap: true }} />,
    { "font-size": "12px", "font-weight": "600" },
  ],
  [<ClickableDiv $onClick={() => {}} />, { "user-select": "none", cursor: "pointer" }],
  [<ClickableDiv $onClick={() => {}} $textSelectable />, { "user-select": "text" }],
  [<Button $onClick={() => {}} $disabled />, { cursor: "default", opacity: "0.5" }],
  [<Span $color="textDefault" />, { color: "rgb(170, 172, 174)" }],
])("%o has the style %j", async (element, expected) => {
  const { container } = await renderElements(<div style={{ width: 600 }}>{element}</div>);
  // The selector goes through the wrapper, so nothing else that the container holds can be taken
  // for the element.
  const style = getComputedStyle(container.querySelector(":scope > div > *") as Element);

  // Only the properties named in the row are compared, so a row says nothing about the others.
  expect(
    Object.fromEntries(Object.keys(expected).map((name) => [name, style.getPropertyValue(name)])),
  ).toEqual(expected);
});

it("gives each class a hash of its own", async () => {
  const { container } = await renderElements(null);
  const names = new Set(container.textContent.match(/[\w-]+-module__[\w-]+/g));

  // Without a match the set would be empty, and the comparison below would pass with 0 on both
  // sides.
  expect(names.size).toBeGreaterThan(1000);
  // Two names that end in the same five characters would leave the second set smaller than the
  // first.
  expect(new Set([...names].map((name) => name.slice(-5))).size).toBe(names.size);
});

it("follows the theme without being rendered", async () => {
  const onRender = vi.fn();
  const { getByText, showTheme } = await renderElements(
    <Profiler id="text" onRender={onRender}>
      <Div $color="textDefault">Text</Div>
    </Profiler>,
  );
  await expect.element(getByText("Text")).toHaveStyle({ color: "#AAACAE" });

  showTheme("light");
  await expect.element(getByText("Text")).toHaveStyle({ color: "#555555" });
  // The one call is the first rendering. A theme that reached the element through React would add
  // another.
  expect(onRender).toHaveBeenCalledOnce();
});

it.each(["dark", "light"] as const)(
  "shows the focus of the keyboard in the %s theme, even in an area that clips it",
  async (theme) => {
    // The row fills an area that hides its overflow, so a focus ring drawn outside the row would
    // be cut off and not show in the screenshot.
    const { getByTestId, showTheme } = await renderElements(
      <Div $area $width="11xl" $height="11xl" $backgroundColor="backgroundPrimary">
        <ClickableDiv data-testid="row" $areaContent $interactive $onClick={() => {}} />
      </Div>,
    );
    // The theme is set before the first pixel is taken, so that both pixels differ by the focus
    // alone.
    showTheme(theme);
    const row = getByTestId("row");
    const getEdge = async () => getFirstPixel(await row.screenshot({ save: false }));
    const background = await getEdge();

    // Focus has to come from the keyboard, as browsers may show none for an element focused by the
    // pointer.
    await userEvent.keyboard("{Tab}");

    expect(getContrast(await getEdge(), background)).toBeGreaterThan(3);
  },
);

it.each(["dark", "light"] as const)("has readable texts in the %s theme", async (theme) => {
  const colors = ["textMuted", "link", "success", "notice", "warning", "critical", "code"] as const;
  const backgrounds = ["backgroundPrimary", "backgroundSecondary"] as const;
  const { getByTestId, showTheme } = await renderElements(
    backgrounds.map((background) => (
      <Div key={background} $backgroundColor={background}>
        {colors.map((color) => (
          <Span key={color} $color={color} data-testid="text" />
        ))}
      </Div>
    )),
  );
  showTheme(theme);

  // Two backgrounds with seven colours each make 14 spans. They can stay empty, since only their
  // computed colours are read.
  for (const text of getByTestId("text").elements()) {
    // The colour behind the text is set on the parent, so it is read there and not from the span.
    const background = getComputedStyle(text.parentElement as Element).backgroundColor;
    expect(
      getContrast(toPixel(getComputedStyle(text).color), toPixel(background)),
      text.className,
    ).toBeGreaterThan(4.5);
  }
});

/**
 * Painting one pixel lets the browser convert whatever notation a computed colour has into red,
 * green and blue from 0 to 255. The fourth channel, alpha, is cut off.
 */
const toPixel = (color: string) => {
  const context = new OffscreenCanvas(1, 1).getContext("2d") as OffscreenCanvasRenderingContext2D;
  context.fillStyle = color;
  context.fillRect(0, 0, 1, 1);

  return [...context.getImageData(0, 0, 1, 1).data].slice(0, 3);
};

const getFirstPixel = async (base64: string) => {
  const image = new Image();
  image.src = `data:image/png;base64,${base64}`;
  // The image has no width or height to size the canvas with until it is decoded.
  await image.decode();
  const context = new OffscreenCanvas(image.width, image.height).getContext("2d");
  context?.drawImage(image, 0, 0);

  // Takes the leftmost pixel halfway down, on the edge but away from the corners. The result is
  // empty if there is no canvas context.
  return [...(context?.getImageData(0, image.height / 2, 1, 1).data ?? [])];
};
