import { expect, it } from "vitest";
import { page, userEvent } from "vitest/browser";
import { getInjectable } from "#core/container/injectable.ts";
import { getApplicationFakeForBusinessFeature } from "#testing/application-fakes.ts";
import { act } from "#testing/page/act.ts";
import { onboardingWizardStepInjectionToken } from "./contracts.ts";
import { userOnboardingWizardFeature } from "./page/feature.ts";

const getStep = (title: string, orderNumber: number) =>
  getInjectable({
    id: `step-${title}`,
    injectionToken: onboardingWizardStepInjectionToken,
    instantiate: () => ({
      id: title,
      title,
      Description: () => <p>About {title}</p>,
      Component: () => null,
      revision: 1,
      orderNumber,
    }),
  });

const getHeadings = () =>
  Array.from(document.querySelectorAll("[role=dialog] h1"), ({ textContent }) => textContent);

const click = (name: string) =>
  act(() => (page.getByRole("button", { name, exact: true }).element() as HTMLElement).click());

it("leads through the steps that the user has not finished, and is gone once he has", async () => {
  const { di, startApplication, restartApplication } = getApplicationFakeForBusinessFeature({
    feature: userOnboardingWizardFeature,
  });
  di.register(getStep("Clusters", 10), getStep("Themes", 20));
  await startApplication();
  expect(getHeadings()).toEqual(["Clusters"]);
  expect(page.getByRole("button", { name: "Back" }).elements()).toEqual([]);

  await click("Next");
  expect(getHeadings()).toEqual(["Themes"]);
  await act(() => userEvent.keyboard("{Escape}"));
  expect(getHeadings()).toEqual([]);

  await restartApplication();
  expect(getHeadings()).toEqual(["Themes"]);
  await click("Back");
  expect(getHeadings()).toEqual(["Clusters"]);
  await click("Next");
  await click("Finish");

  await restartApplication();
  expect(getHeadings()).toEqual([]);
});
