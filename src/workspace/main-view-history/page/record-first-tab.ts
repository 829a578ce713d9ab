import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { selectedTabIdInjectionToken } from "#workspace/main-view/contracts.ts";
import { recordSelectedTabInjectable } from "./record-selected-tab.ts";

/** The user can go back to what was there when the window opened. */
export const recordFirstTab = getInstantInjectableBunch({
  id: "record-first-tab",
  windows: ["application"],
  run: {
    consumptions: [selectedTabIdInjectionToken],
    instantiate: (di) => () => async () => {
      const tabId = (await di.inject(selectedTabIdInjectionToken)()).get();

      if (tabId !== undefined) {
        (await di.inject(recordSelectedTabInjectable)())(tabId);
      }
    },
  },
});
