/*
 * Runs the preferences in an application stub with two made-up features, and checks what the page
 * then shows. `costs` declares a page with blocks, while `maps` adds pages of its own and one
 * block to the page of `costs`. The tests open the preferences through the same injection token
 * that other features use, and read the result from the document.
 */
import { expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { type Feature, getFeature } from "#core/container/features/feature.ts";
import { deregisterFeature } from "#core/container/features/register-feature.ts";
import {
  applicationWindowId,
  thisWindowIdInjectionToken,
} from "#shell/window-messaging/contracts.ts";
import { getApplicationStubForTesting } from "#testing/application-stub.ts";
import { substitute } from "#testing/overrides.ts";
import { act } from "#testing/page/act.ts";
import { mainViewSplitScreenFeature } from "#workspace/main-view/page/feature.ts";
import {
  getExtensionPreferencePageInjectableBunch,
  getPreferencePageInjectableBunch,
  getPreferencePageItemInjectable,
  preferencePageItemInjectionToken,
  showPreferencesInjectionToken,
} from "./contracts.ts";
import { preferencesFeature } from "./page/feature.ts";

/**
 * The text is also the id of the paragraph, so "Budget" can serve as the id of a section to scroll
 * to.
 */
const Text = (text: string) => () => <p id={text}>{text}</p>;

/**
 * The blocks are declared against their order numbers, so that a test can tell sorting from the
 * order of declaration.
 */
const costs = getFeature({
  id: "costs",
  register: (di) =>
    di.register(
      getPreferencePageInjectableBunch({
        id: "costs",
        Label: () => "Costs",
        orderNumber: 70,
        blocks: [
          { id: "budget", orderNumber: 20, Component: Text("Budget") },
          { id: "currency", orderNumber: 10, Component: Text("Currency") },
        ],
      }),
    ),
});

/**
 * Touches three places at once: the group of extensions, the general group, and with "tax" the
 * page of `costs`. Removing this one feature therefore has to change all three.
 */
const maps = getFeature({
  id: "maps",
  register: (di) =>
    di.register(
      getExtensionPreferencePageInjectableBunch({
        packageJson: { name: "@acme/maps" },
        blocks: [],
      }),
      getPreferencePageInjectableBunch({
        id: "map",
        Label: () => "Map",
        orderNumber: 5,
        blocks: [],
      }),
      getPreferencePageItemInjectable("tax", preferencePageItemInjectionToken.for("costs"), {
        id: "tax",
        orderNumber: 15,
        Component: Text("Tax"),
      }),
    ),
});

const start = async (...features: readonly Feature[]) => {
  const {
    rendererDi: di,
    startApplication,
    restartApplication,
  } = getApplicationStubForTesting({
    rendererFeatures: [preferencesFeature, mainViewSplitScreenFeature, ...features],
  });
  // Has to come before the start, so that the features see the id of the application window from
  // the beginning.
  substitute(di, thisWindowIdInjectionToken, applicationWindowId);
  await startApplication();

  return { di, restartApplication };
};

it("shows the pages of features in their groups, with what others add, as long as these are there", async () => {
  const { di } = await start(costs, maps);
  const getTexts = (selector: string) =>
    Array.from(document.querySelectorAll(`.Preferences ${selector}`), (found) => found.textContent);

  await act(() => di.inject(showPreferencesInjectionToken)());
  // `textContent` joins the texts of a group without a space. "MapCosts" is two links in a group
  // without a heading, and "Extensions@acme/maps" is a heading and one link.
  expect(getTexts("nav .group")).toEqual(["MapCosts", "Extensions@acme/maps"]);
  // No page has been opened yet, so the first one shows: Map with 5 comes before Costs with 70.
  expect(getTexts("h1")).toEqual(["Map"]);

  await userEvent.click(page.getByRole("button", { name: "Costs" }));
  // Tax comes from `maps`, and its 15 puts it between Currency with 10 and Budget with 20.
  expect(getTexts("p")).toEqual(["Currency", "Tax", "Budget"]);

  await act(() => deregisterFeature(di, maps));
  // The group of extensions has lost its one page, so its heading is gone along with the link.
  expect(getTexts("nav button")).toEqual(["Costs"]);
  expect(getTexts("p")).toEqual(["Currency", "Budget"]);
});

it("leads to a section of a page, also when that is open", async () => {
  const { di } = await start(costs);
  const sections: string[] = [];
  // Records the ids instead of scrolling. It is a `function` and not an arrow, as `this` is the
  // element that is scrolled to.
  vi.spyOn(Element.prototype, "scrollIntoView").mockImplementation(function (this: Element) {
    // The tab comes into view as well.
    sections.push(...[this.id].filter(Boolean));
  });

  await act(() => di.inject(showPreferencesInjectionToken)("costs", "Budget"));
  // The page is mounted by now, so this call succeeds only if the open page notices the new
  // section by itself.
  await act(() => di.inject(showPreferencesInjectionToken)("costs", "Currency"));

  expect(sections).toEqual(["Budget", "Currency"]);
});

it("shows the same page after a restart", async () => {
  // `maps` is there so that the first page would be Map: Costs after the restart can then come
  // only from what was stored.
  const { di, restartApplication } = await start(costs, maps);
  await act(() => di.inject(showPreferencesInjectionToken)("costs"));

  await restartApplication();
  await act(() => di.inject(showPreferencesInjectionToken)());

  expect(document.querySelector(".Preferences h1")?.textContent).toBe("Costs");
});
