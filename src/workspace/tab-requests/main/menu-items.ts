/*
 * Adds two entries to the help menu of the application, each of which has the application window
 * show a tab. The functions they call are injected when the item is made, with the tab's type as
 * the key.
 */
import { getMenuItemInjectable } from "#shell/application-menu/contracts.ts";
import { welcomeTabType } from "#workspace/welcome/contracts.ts";
import { resetTabVisibilityScopeInjectionToken, showTabInjectionToken } from "../contracts.ts";

export const showWelcomeTabMenuItemInjectable = getMenuItemInjectable(
  "show-welcome-tab-menu-item",
  (di) => {
    const showAllTabs = di.inject(resetTabVisibilityScopeInjectionToken);
    const showWelcomeTab = di.inject(showTabInjectionToken, welcomeTabType);

    return {
      kind: "clickable-menu-item",
      id: "show-welcome",
      parentId: "help",
      orderNumber: 10,
      label: "Welcome",
      // The visibility scope is reset first, so that the welcome tab isn't shown while the scope
      // still hides it.
      onClick: () => {
        showAllTabs();
        showWelcomeTab();
      },
    };
  },
);

export const releaseNotesMenuItemInjectable = getMenuItemInjectable(
  "release-notes-menu-item",
  (di) => ({
    kind: "clickable-menu-item",
    id: "open-release-notes-tab",
    parentId: "help",
    orderNumber: 30,
    label: "Release Notes",
    onClick: di.inject(showTabInjectionToken, "release-notes"),
  }),
);
