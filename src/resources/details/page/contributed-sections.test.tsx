import { expect, it, vi } from "vitest";
import { page } from "vitest/browser";
import { getFeature } from "#core/container/features/feature.ts";
import { provide } from "#core/container/injectable.ts";
import { contributionFailedInjectionToken } from "#core/failures/contracts.ts";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { ContributedDetailsPanelSectionErrorBoundary } from "./contributed-sections.tsx";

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
  expect(failed).toHaveBeenCalledExactlyOnceWith(new Error("Torn"), expect.anything());
});
