/*
 * Opens the welcome tab in an application window whose main view has no tabs.
 */
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { createTabInjectionToken, tabsInjectionToken } from "#workspace/main-view/contracts.ts";
import { welcomeTabType } from "../contracts.ts";

/** Nobody begins with an empty window. */
export const openWelcomeTabInEmptyWindow = getInstantInjectableBunch({
  id: "open-welcome-tab-in-empty-window",
  windows: ["application"],
  run: {
    consumptions: [createTabInjectionToken, tabsInjectionToken],
    instantiate: (di) => () => async () => {
      const tabs = await di.inject(tabsInjectionToken)();

      // Tabs are counted only after the awaited list has arrived. One tab of any type is enough to
      // leave the window as it is.
      if (tabs.get().length === 0) {
        await (await di.inject(createTabInjectionToken)(welcomeTabType))();
      }
    },
  },
});
