/*
 * Renders contributed details sections in a browser and checks two things: what takes the place of
 * a section that throws, and which sections are chosen when several versions of a kind have some.
 * Each test registers in a small feature the tokens that the code under test injects, then reads
 * the page. The first goes through the error boundary alone. The second goes through the hook with
 * a real object, so that matching by group and version is exercised.
 */
import { observer } from "mobx-react";
import { expect, it, vi } from "vitest";
import { page } from "vitest/browser";
import { getFeature } from "#core/container/features/feature.ts";
import { provide } from "#core/container/injectable.ts";
import { contributionFailedInjectionToken } from "#core/failures/contracts.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { KubeObject } from "#kube/api/kube-object.ts";
import { getKubeResourceKind, getKubernetesApiVersion } from "#kube/kind-registry/contracts.ts";
import { buildDetailsPanelSectionBunch } from "#resources/details/sections/contracts.ts";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import {
  ContributedDetailsPanelSectionErrorBoundary,
  useContributedSections,
} from "./contributed-sections.tsx";

/**
 * Throws while it is drawn, since an error boundary catches errors of rendering and not those of
 * event handlers.
 */
const Torn = () => {
  throw new Error("Torn");
};

it("says in the place of a section that it failed, and tells whoever turns extensions off", async () => {
  const failed = vi.fn();
  await renderElements(
    <ContributedDetailsPanelSectionErrorBoundary title="Notes" source="notes" logError={vi.fn()}>
      <Torn />
    </ContributedDetailsPanelSectionErrorBoundary>,
    getFeature({
      id: "failures",
      register: (di) => di.register(provide(contributionFailedInjectionToken, () => failed)),
    }),
  );

  await expect.element(page.getByText('The section "Notes" could not be shown.')).toBeVisible();
  // Errors are compared by their message here, so a new one equals the one thrown. The second
  // argument, with the surface and the source, is left open.
  expect(failed).toHaveBeenCalledExactlyOnceWith(new Error("Torn"), expect.anything());
});

it("shows the sections for another version of a kind, each once", async () => {
  const declare = (id: string, apiVersion: string) =>
    buildDetailsPanelSectionBunch({
      id,
      kind: getKubeResourceKind("Widget"),
      apiVersion: getKubernetesApiVersion(apiVersion),
      title: `${id} of ${apiVersion}`,
      Component: () => null,
    });
  const object = new KubeObject({
    apiVersion: "shop/v2",
    kind: "Widget",
    metadata: { name: "one", uid: "1", resourceVersion: "1", selfLink: "" },
  });
  // The hook reads reactive values and has to run inside an observer. The elements bring their own
  // keys, so they can be returned as a plain list.
  const Sections = observer(() =>
    useContributedSections({ object, clusterId: "some-cluster", tabId: "some-tab" }).map(
      ({ element }) => element,
    ),
  );
  await renderElements(
    <Sections />,
    getFeature({
      id: "sections",
      // For an object of shop/v2, "Price" has an exact match, so its v1 is dropped. "Size" has
      // none, so the first of its two other versions stays. "Owner" belongs to another group and
      // is left out.
      register: (di) =>
        di.register(
          provide(logErrorInjectionToken, () => vi.fn()),
          declare("Price", "shop/v1"),
          declare("Price", "shop/v2"),
          declare("Size", "shop/v1"),
          declare("Size", "shop/v1beta1"),
          declare("Owner", "other/v2"),
        ),
    }),
  );

  // Waits until something is drawn, because elements() below reads the page once and does not
  // retry.
  await expect.element(page.getByRole("region").first()).toBeVisible();
  expect(
    page
      .getByRole("region")
      .elements()
      .map((element) => element.ariaLabel),
  ).toEqual(["Price of shop/v2", "Size of shop/v1"]);
});
