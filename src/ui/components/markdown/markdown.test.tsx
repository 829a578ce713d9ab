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
  expect(page.getByRole("link").elements()).toHaveLength(1);
  expect(screen.container.querySelector("a, b")).toBeNull();
});
