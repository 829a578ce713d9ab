/*
 * Renders failing components in a browser and checks what takes their place and who is told. Both
 * tests use one feature that puts mocks at the outer ends, where failures are told and
 * notifications shown, while the error page and the asking of owners run as they do in the app.
 * The mocks and isBroken live at module level and are not reset, so calls made in one test still
 * count in the next.
 */
import { type ComponentType, useState } from "react";
import { expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable, provide } from "#core/container/injectable.ts";
import { requestRestartOfAppInSafeModeInjectionToken } from "#core/desktop-operations/contracts.ts";
import {
  contributionFailedInjectionToken,
  forgetFailuresOfInjectionToken,
  ownerOfErrorInjectionToken,
} from "#core/failures/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { buttonFeature } from "#ui/components/buttons/feature.ts";
import { renderElements } from "../elements.fixture.tsx";
import { ContributionErrorBoundary } from "./contribution-error-boundary.tsx";
import { ErrorBoundary } from "./error-boundary.tsx";
import { errorBoundaryFeature } from "./feature.ts";

const told = vi.fn();
const taken = vi.fn();
/**
 * Showing a notification returns the function that takes it away, so calls of taken count the
 * notifications closed by the app.
 */
const notified = vi.fn(() => taken);
let isBroken = true;

const feature = getFeature({
  id: "owners",
  register: (di) =>
    di.register(
      provide(contributionFailedInjectionToken, () => told),
      getInjectable({
        id: "broken-extension",
        injectionToken: ownerOfErrorInjectionToken,
        // Answers for whatever error it is asked about, so the error page finds Flux as the owner
        // without looking at the error.
        instantiate: () => async () => ({
          owner: { kind: "extension", name: "Flux" },
          actions: [
            {
              id: "disable",
              label: "Disable",
              clearsError: true,
              // Runs before the error is cleared. The other way round, PodList would render while
              // still broken and throw again.
              act: () => {
                isBroken = false;
              },
            },
          ],
        }),
      }),
      getInjectable({
        id: "show-error-notification",
        injectionToken: showErrorNotificationInjectionToken,
        instantiate: () => notified,
      }),
      getInjectable({
        id: "restart-in-safe-mode",
        injectionToken: requestRestartOfAppInSafeModeInjectionToken,
        instantiate: () => vi.fn(),
      }),
    ),
  dependencies: [buttonFeature, errorBoundaryFeature],
});

const Broken = () => {
  throw new Error("No pods");
};

it("leaves the place of a contribution empty that fails, until it is given another", async () => {
  let show: (component: ComponentType) => void = () => {};

  const Bar = () => {
    // React calls a function given to useState or its setter, so the component is wrapped in
    // another one. Given bare, Broken would run as the initializer and throw inside Bar itself.
    const [Shown, setShown] = useState<ComponentType>(() => Broken);
    show = (component) => setShown(() => component);

    return (
      <>
        before <ContributionErrorBoundary surface="bar" id="pods" Contribution={Shown} /> after
      </>
    );
  };
  await renderElements(
    <div data-testid="bar">
      <Bar />
    </div>,
    feature,
  );
  const bar = page.getByTestId("bar");
  await expect.element(bar).toHaveTextContent("before after");

  show(() => "3 pods");
  await expect.element(bar).toHaveTextContent("before 3 pods after");
  // Still one call after the second component has rendered, so the replacement has not been told
  // of as a failure.
  expect(told).toHaveBeenCalledExactlyOnceWith(new Error("No pods"), {
    surface: "bar",
    id: "pods",
  });
});

it("shows in the place of an area what failed there, and whose it is", async () => {
  const PodList = () => {
    if (isBroken) {
      throw new Error("No pods");
    }

    return "All pods";
  };
  const { di } = await renderElements(
    <ErrorBoundary>
      <PodList />
    </ErrorBoundary>,
    feature,
  );

  await expect.element(page.getByText('This happened in the extension "Flux".')).toBeVisible();
  await expect.poll(() => notified.mock.calls.length).toBe(1);
  // PodList is still broken and throws a new Error, so the page comes back at once.
  await userEvent.click(page.getByRole("button", { name: "Clear Error" }));
  await expect.element(page.getByText(/Error: No pods/)).toBeVisible();

  await userEvent.click(page.getByRole("button", { name: "Disable" }));
  await expect.element(page.getByText("All pods")).toBeVisible();

  const forgetFailuresOf = di.inject(forgetFailuresOfInjectionToken);
  // Another owner of the same kind must leave the notification of Flux alone.
  forgetFailuresOf({ kind: "extension", name: "Argo" });
  expect(taken).not.toHaveBeenCalled();
  forgetFailuresOf({ kind: "extension", name: "Flux" });
  expect(taken).toHaveBeenCalledOnce();
});
