/*
 * Reports the tab that is selected when an application window starts, as though the user had just
 * selected it. The id is read once, and the listeners for selection changes are told one after
 * another.
 */
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import {
  onSelectedTabChangeInjectionToken,
  selectedTabIdInjectionToken,
} from "#workspace/main-view/contracts.ts";

/** The user can go back to what was there when the window opened. */
export const recordFirstTab = getInstantInjectableBunch({
  id: "record-first-tab",
  windows: ["application"],
  run: {
    consumptions: [onSelectedTabChangeInjectionToken, selectedTabIdInjectionToken],
    instantiate: (di) => () => async () => {
      const tabId = (await di.inject(selectedTabIdInjectionToken)()).get();

      for (const tell of di.injectMany(onSelectedTabChangeInjectionToken)()) {
        (await tell)(tabId ?? "");
      }
    },
  },
});
