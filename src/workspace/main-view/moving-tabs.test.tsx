import { expect, it } from "vitest";
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getApplicationFakeForBusinessFeature } from "#testing/application-fakes.ts";
import { act } from "#testing/page/act.ts";
import { flushPromises } from "#testing/time.ts";
import {
  createTabInjectionToken,
  mainViewItemInjectionToken,
  selectedTabReactiveInjectionToken,
} from "./contracts.ts";
import { mainViewSplitScreenFeature } from "./page/feature.ts";

it("stays with a tab that the user moves to the side", async () => {
  const { di, startApplication, getRendered } = getApplicationFakeForBusinessFeature({
    feature: getFeature({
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
    }),
  });
  await startApplication();

  for (const type of ["pods", "nodes"]) {
    const createTab = await di.inject(createTabInjectionToken, type);
    await act(() => createTab());
  }

  await act(() => getRendered()?.getByRole("button", { name: "Move tab to the side" }).click());
  await act(flushPromises);

  expect(di.inject(selectedTabReactiveInjectionToken).get()?.type).toBe("nodes");
});
