/*
 * Checks in the browser that a replaceable view draws its own content until something is
 * registered on its token, and the registered view after that.
 */
import { expect, it } from "vitest";
import { page } from "vitest/browser";
import { getFeature } from "#core/container/features/feature.ts";
import { provide } from "#core/container/injectable.ts";
import { podTolerationsInjectionToken } from "#resources/details/items/replaceable-views.ts";
import { renderElements } from "#ui/elements/elements.fixture.tsx";
import { errorBoundaryFeature } from "#ui/elements/error-boundaries/feature.ts";
import { replaceable } from "./replaceable.tsx";

/**
 * The own view ignores its props, so its text can't be mistaken for the replacement's.
 */
const Tolerations = replaceable(podTolerationsInjectionToken, () => "our own");
const tolerations = [{ key: "gpu" }];

it("draws a view, or what is registered in its place", async () => {
  await renderElements(<Tolerations tolerations={tolerations} />);
  await expect.element(page.getByText("our own")).toBeVisible();

  await renderElements(
    <Tolerations tolerations={tolerations} />,
    errorBoundaryFeature,
    getFeature({
      id: "other-tolerations",
      // The replacement draws the key from its props, which shows that they are handed on to it.
      register: (di) =>
        di.register(
          provide(podTolerationsInjectionToken, () => (props) => props.tolerations[0]?.key),
        ),
    }),
  );
  await expect.element(page.getByText("gpu")).toBeVisible();
});
