/*
 * Renders Markdown in a browser with a mocked opener and a contributed component for `pod:` links.
 * One test covers how links are drawn by scheme, the other how long texts are shown and how long
 * the page's thread is held up meanwhile.
 */
import { expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable, provide } from "#core/container/injectable.ts";
import { openLinkInBrowserInjectionToken } from "#core/desktop-operations/contracts.ts";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { markdownLinkProtocolComponentInjectionToken } from "./contracts.ts";
import { markdownFeature } from "./feature.ts";
import { Markdown } from "./markdown.tsx";

const opened = vi.fn();

const feature = getFeature({
  id: "links",
  register: (di) =>
    di.register(
      provide(openLinkInBrowserInjectionToken, () => opened),
      getInjectable({
        id: "pod-link",
        injectionToken: markdownLinkProtocolComponentInjectionToken.for("pod"),
        instantiate:
          () =>
          ({ href, children }) => (
            <em>
              {children} at {href}
            </em>
          ),
      }),
    ),
  dependencies: [markdownFeature],
});

it("draws links by their schemes, and follows no others", async () => {
  const screen = await renderElements(
    <Markdown>
      {"[docs](https://docs.test/a) [nginx](pod://nginx) [bad](javascript:alert(1)) <b>html</b>"}
    </Markdown>,
    feature,
  );

  await userEvent.click(page.getByRole("link", { name: "docs" }));
  expect(opened).toHaveBeenCalledExactlyOnceWith("https://docs.test/a");
  await expect.element(page.getByText("nginx at pod://nginx")).toBeVisible();
  // The https link alone has the role: the pod link is an `em`, and the `javascript:` one is left
  // as plain text.
  expect(page.getByRole("link").elements()).toHaveLength(1);
  // No anchor may appear, as links are drawn as buttons, and no `b`, as HTML stays text without
  // `withHtml`.
  expect(screen.container.querySelector("a, b")).toBeNull();
});

// The texts are all past the 2,000 characters that are still read during render: about 4,200, then
// 160,000 and 10,000.
it.each([
  ["reads a long text as a short one", `# Title\n\n${"Some *words*. ".repeat(300)}`, "h1"],
  ["shows a text as it is that takes too long", "- a\n".repeat(40_000), ".unread"],
  ["shows a text as it is that nests without end", ">".repeat(10_000), ".unread"],
])("%s, and lets the page go on meanwhile", async (_what, text, expected) => {
  const screen = await renderElements(<Markdown>{text}</Markdown>, feature);
  let longestPause = 0;
  let last = performance.now();
  // Without a delay the timer fires as often as the browser lets it, so the longest gap between
  // two ticks shows how long the thread was busy.
  const timer = setInterval(() => {
    longestPause = Math.max(longestPause, performance.now() - last);
    last = performance.now();
  });
  await expect.poll(() => screen.container.querySelector(expected)).not.toBeNull();
  clearInterval(timer);

  expect(longestPause).toBeLessThan(500);
});
