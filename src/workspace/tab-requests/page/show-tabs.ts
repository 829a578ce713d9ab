/*
 * Handles, in the application window, the requests to show a tab and to make all tabs visible.
 * Showing a tab selects one that is already open, and creates one only if there is none.
 */
import { getWindowRequestListenerInjectableBunch } from "#shell/window-messaging/contracts.ts";
import {
  createTabInjectionToken,
  findTabIdInjectionToken,
  mainViewItemForInjectionToken,
  selectTabByIdInjectionToken,
  tabVisibilityScopeInjectionToken,
} from "#workspace/main-view/contracts.ts";
import { resetTabVisibilityScopeChannel, showTabChannel } from "../contracts.ts";

export const showTabListener = getWindowRequestListenerInjectableBunch({
  id: "show-tab",
  channel: showTabChannel,
  windows: ["application"],
  handler: {
    consumptions: [
      createTabInjectionToken,
      findTabIdInjectionToken,
      mainViewItemForInjectionToken,
      selectTabByIdInjectionToken,
    ],
    instantiate:
      (di) =>
      () =>
      async ({ type }) => {
        // Its feature may not be there.
        if (!di.inject(mainViewItemForInjectionToken)(type).get()) {
          return;
        }

        // The predicate accepts any tab, so the type alone decides. If a "welcome" tab is open,
        // its id is found and selected, and no second one is created. If not, the id is undefined
        // and a new tab is made.
        const openTabId = (await di.inject(findTabIdInjectionToken)(type))(() => true);

        await (openTabId === undefined
          ? (await di.inject(createTabInjectionToken)(type))()
          : (await di.inject(selectTabByIdInjectionToken)())(openTabId));
      },
  },
});

export const resetTabVisibilityScopeListener = getWindowRequestListenerInjectableBunch({
  id: "reset-tab-visibility-scope",
  channel: resetTabVisibilityScopeChannel,
  windows: ["application"],
  handler: {
    consumptions: [tabVisibilityScopeInjectionToken],
    // There can be several scopes, and each is reset. With none registered, the request does
    // nothing.
    instantiate: (di) => () => () => {
      for (const { reset } of di.injectMany(tabVisibilityScopeInjectionToken)()) {
        reset();
      }
    },
  },
});
