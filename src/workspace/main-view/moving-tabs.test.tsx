/*
 * Checks in a browser two ways in which the tabs get a new arrangement: the button that moves a
 * tab to the side, and a drop of something that is not a tab yet. Both tests start a fake
 * application on a feature that registers two pages, open tabs through the injected creators, act
 * as the user would, and read the outcome back through the container.
 */
import { expect, it } from "vitest";
import { page, userEvent } from "vitest/browser";
import { useInject } from "#core/container/components/use-inject.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getApplicationFakeForBusinessFeature } from "#testing/application-fakes.ts";
import { act } from "#testing/page/act.ts";
import { flushPromises } from "#testing/time.ts";
import { Div } from "#ui/elements/elements.ts";
import {
  createTabInjectionToken,
  mainViewItemInjectionToken,
  mainViewLeftItemInjectionToken,
  selectedTabReactiveInjectionToken,
  tabDroppedIntoMainViewContext,
  tabsInjectionToken,
} from "./contracts.ts";
import { mainViewSplitScreenFeature } from "./page/feature.ts";

const pagesFeature = getFeature({
  id: "pages",
  register: (di) =>
    di.register(
      ...["pods", "nodes"].map((type) =>
        getInjectable({
          id: type,
          injectionToken: mainViewItemInjectionToken,
          instantiate: () => ({ type, title: type, content: () => type }),
        }),
      ),
    ),
  dependencies: [mainViewSplitScreenFeature],
});

it("stays with a tab that the user moves to the side", async () => {
  const { di, startApplication, getRendered } = getApplicationFakeForBusinessFeature({
    feature: pagesFeature,
  });
  await startApplication();

  // Two tabs, so that the selection could fall back to the one left behind: "nodes" is created
  // last and moved, while "pods" stays where it was.
  for (const type of ["pods", "nodes"]) {
    const createTab = await di.inject(createTabInjectionToken, type);
    await act(() => createTab());
  }

  await act(() => getRendered()?.getByRole("button", { name: "Move tab to the side" }).click());
  // The click hands back no promise to wait for, so whatever it set going is run out before the
  // selection is read.
  await act(flushPromises);

  expect(di.inject(selectedTabReactiveInjectionToken).get()?.type).toBe("nodes");
});

const PodsToDrag = () => {
  const createPods = useInject(createTabInjectionToken, "pods");

  // No tab exists while this is dragged; `open` creates it once it has been dropped.
  return (
    <Div $draggable={tabDroppedIntoMainViewContext.draggable({ open: () => createPods() })}>
      Pods of another cluster
    </Div>
  );
};

it("opens what is dragged in from outside where the user lets it go", async () => {
  const { di, startApplication } = getApplicationFakeForBusinessFeature({
    feature: getFeature({
      id: "pages-to-drag",
      register: (di) =>
        di.register(
          getInjectable({
            id: "pods-to-drag",
            injectionToken: mainViewLeftItemInjectionToken,
            instantiate: () => ({ id: "pods-to-drag", Component: PodsToDrag }),
          }),
        ),
      dependencies: [pagesFeature],
    }),
  });
  await startApplication();
  const createNodes = await di.inject(createTabInjectionToken, "nodes");
  await act(() => createNodes());

  // The only tab is "nodes", and a point one pixel into it aims at the place before it. So "pods"
  // comes first although it is opened second.
  await userEvent.dragAndDrop(page.getByText("Pods of another cluster"), page.getByRole("tab"), {
    targetPosition: { x: 1, y: 1 },
  });

  const tabs = await di.inject(tabsInjectionToken);
  // The drop opens the tab first and moves it afterwards, so the order may be the other way round
  // for a moment.
  await expect.poll(() => tabs.get().map(({ type }) => type)).toEqual(["pods", "nodes"]);
});
