/*
 * Opens the preferences at a wanted page and section, as a navigation target. The two show
 * functions lead to that same target, so there is one order of steps to keep: choose the page,
 * note the section, then bring up the tab.
 */
import { runInAction } from "mobx";
import { provide } from "#core/container/injectable.ts";
import {
  createTabInjectionToken,
  findTabIdInjectionToken,
  selectTabByIdInjectionToken,
} from "#workspace/main-view/contracts.ts";
import { getNavigationTargetInjectableBunch } from "#workspace/navigation/contracts.ts";
import {
  navigateToPreferencesInjectionToken,
  pendingSectionIdInjectionToken,
  preferencesNavigationTargetKind,
  preferencesTabType,
  showPreferencesInjectionToken,
  showPreferencesTabInjectionToken,
} from "../contracts.ts";
import { openPreferencePageInjectable } from "./pages.ts";

export const preferencesNavigation = getNavigationTargetInjectableBunch({
  kind: preferencesNavigationTargetKind,
  window: "application",
  navigate: {
    consumptions: [
      createTabInjectionToken,
      findTabIdInjectionToken,
      pendingSectionIdInjectionToken,
      selectTabByIdInjectionToken,
    ],
    instantiate:
      (di) =>
      () =>
      async ({ pageId, sectionId }) => {
        if (pageId !== undefined) {
          await di.inject(openPreferencePageInjectable)()(pageId);
        }

        // Noted before the tab is brought up, so that the section is there when the view looks for
        // it. `undefined` is written too, which clears a section left over from an earlier call.
        runInAction(() => di.inject(pendingSectionIdInjectionToken)().set(sectionId));

        // Any open tab of this type will do, hence the test that accepts all. A second one isn't
        // created beside it.
        const openTabId = (await di.inject(findTabIdInjectionToken)(preferencesTabType))(
          () => true,
        );

        await (openTabId === undefined
          ? (await di.inject(createTabInjectionToken)(preferencesTabType))()
          : (await di.inject(selectTabByIdInjectionToken)())(openTabId));
      },
  },
  describe: () => "Preferences",
});

export const showPreferencesInjectable = provide(showPreferencesInjectionToken, (di) => {
  const navigate = di.inject(navigateToPreferencesInjectionToken);

  // Drops missing and empty arguments: `("proxy")` becomes `{ pageId: "proxy" }`, and no arguments
  // become `{}`, which leaves the page as it was.
  return (pageId, sectionId) =>
    navigate({ ...(pageId && { pageId }), ...(sectionId && { sectionId }) });
});

export const showPreferencesTabInjectable = provide(showPreferencesTabInjectionToken, (di) =>
  di.inject(showPreferencesInjectionToken),
);
