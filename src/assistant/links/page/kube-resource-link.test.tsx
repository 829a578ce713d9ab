/*
 * Checks that a name which can't belong to an object never becomes something to click, in the two
 * places that draw references: the button for a local reference and the link in a Markdown answer.
 * Both get the same reference, so each row expects either two clickable elements or none.
 */
import { Suspense } from "react";
import { expect, it } from "vitest";
import { page } from "vitest/browser";
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable, provide } from "#core/container/injectable.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { showKubeDetailsPanelForRefInjectionToken } from "#resources/details/contracts.ts";
import { LocalRefLinkButton } from "#resources/details/page/links.tsx";
import { markdownFeature } from "#ui/components/markdown/feature.ts";
import { Markdown } from "#ui/components/markdown/markdown.tsx";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { openKubeDetailsPanelByHrefInjectionToken, toKubeResourceHref } from "../contracts.ts";
import { kubeResourceLinkBunch } from "./kube-resource-link.tsx";

const feature = getFeature({
  id: "links",
  register: (di) =>
    di.register(
      kubeResourceLinkBunch,
      provide(showErrorNotificationInjectionToken, () => () => () => {}),
      provide(openKubeDetailsPanelByHrefInjectionToken, () => async () => {}),
      getInjectable({
        id: "show-details",
        injectionToken: showKubeDetailsPanelForRefInjectionToken,
        // This one is instantiated asynchronously, so a component that injects it can suspend; the
        // Suspense below covers that.
        instantiate: async () => async () => {},
      }),
    ),
  dependencies: [markdownFeature],
});

// A colon is allowed, as system:node shows, while a slash, an encoded slash or ".." is not. The
// query encodes the percent sign too, so "%2F" reaches the check as those three characters and not
// as a slash.
it.each([
  ["web", "shop", 2],
  ["system:node", undefined, 2],
  ["http:evil:80/proxy/x", "shop", 0],
  ["http:evil:80%2Fproxy%2Fx", "shop", 0],
  ["..", "shop", 0],
  ["web", "shop/pods/other", 0],
])("leads to %s in %s only if there can be such an object", async (name, namespace, links) => {
  const reference = { clusterId: "some", apiVersion: "v1", kind: "Service", name, namespace };
  await renderElements(
    <Suspense>
      <p>
        <LocalRefLinkButton {...reference} tabId="some">
          referred
        </LocalRefLinkButton>
      </p>
      <Markdown>{`[answered](${toKubeResourceHref(reference)})`}</Markdown>
    </Suspense>,
    feature,
  );

  // Reading elements() doesn't wait, so the texts have to be visible before the count. This also
  // shows that a refused reference still leaves its text.
  await expect.element(page.getByText("referred")).toBeVisible();
  await expect.element(page.getByText("answered")).toBeVisible();
  expect([
    ...page.getByRole("button").elements(),
    ...page.getByRole("link").elements(),
  ]).toHaveLength(links);
});
