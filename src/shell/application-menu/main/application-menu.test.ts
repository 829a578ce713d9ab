/*
 * Runs the menu features in a test container and looks at what reaches the overridden function
 * that sets the desktop menu. `outline` reduces each template to its labels, and `contribute`
 * makes a feature out of a few items. The first menu is there as soon as the start is over, but
 * later changes are gathered for a while, so the tests poll for them.
 */
import { observable, runInAction } from "mobx";
import { beforeEach, describe, expect, it } from "vitest";
import { startApplicationInjectionToken } from "#core/application/contracts.ts";
import type { Container } from "#core/container/di.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { deregisterFeature, registerFeature } from "#core/container/features/register-feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { setApplicationMenuInjectable } from "#core/desktop-operations/main/contracts.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import { isDevelopmentInjectionToken, isMacInjectable } from "#core/platform/contracts.ts";
import type { MenuTemplate } from "#desktop/contracts.ts";
import { getOverrideOf } from "#testing/overrides.ts";
import { getMainDiForUnitTesting } from "#testing/substitute-containers.ts";
import { type ApplicationMenuItem, applicationMenuItemInjectionToken } from "../contracts.ts";
import { applicationMenuMainFeature, someMenuItemsKludgeFeature } from "./feature.ts";

/** `{ View: ["Zoom In"] }` */
const outline = (template: MenuTemplate): unknown =>
  template.map((entry) => {
    // A separator has no label, so a mark stands for its place.
    if (entry.type === "separator") {
      return "---";
    }

    // An empty submenu is still truthy, which is why a menu without items shows as `{ Help: [] }`.
    return entry.submenu ? { [entry.label ?? ""]: outline(entry.submenu) } : entry.label;
  });

/**
 * Puts the items into one feature, so that they come and go together.
 */
const contribute = (...items: readonly Partial<ApplicationMenuItem>[]) =>
  getFeature({
    id: "some-feature",
    register: (di) =>
      di.register(
        ...items.map((item, index) =>
          getInjectable({
            id: `some-menu-item-${index}`,
            injectionToken: applicationMenuItemInjectionToken,
            // The item is spread last, so it can replace the default kind, as "more" does with
            // "sub-menu".
            instantiate: () =>
              ({ kind: "clickable-menu-item", onClick: () => {}, ...item }) as ApplicationMenuItem,
          }),
        ),
      ),
  });

describe("the application menu", () => {
  let di: Container;
  let menu: unknown;
  let warnings: string[];

  const start = () => di.inject(startApplicationInjectionToken)();

  beforeEach(() => {
    di = getMainDiForUnitTesting({
      additionalFeatures: [applicationMenuMainFeature, someMenuItemsKludgeFeature],
    });
    // Keeps only the latest menu, since each call replaces the one before.
    getOverrideOf(di, setApplicationMenuInjectable).mockImplementation((template) => {
      menu = outline(template);
    });
    warnings = [];
    getOverrideOf(di, logWarningInjectionToken).mockImplementation((message) => {
      warnings.push(message);
    });
  });

  it.each([
    [{ isMac: false, isDevelopment: false }, ["Minimize", "Close Window"], []],
    [
      { isMac: true, isDevelopment: true },
      ["Minimize", "Zoom", "---", "Bring All to Front"],
      ["Toggle Dev Tools"],
    ],
  ])("has what fits %o", async ({ isMac, isDevelopment }, windowMenu, developerTools) => {
    // The overrides come before the start because the items read these values when they are
    // instantiated.
    di.override(isMacInjectable, () => isMac);
    di.override(isDevelopmentInjectionToken, () => isDevelopment);
    await start();

    // Help is empty but present: a top-level menu needs no items to be shown.
    expect(menu).toEqual([
      { View: [...developerTools, "Actual Size", "Zoom In", "Zoom Out"] },
      { Window: windowMenu },
      { Help: [] },
    ]);
  });

  it("follows features and visibility while the application runs", async () => {
    await start();
    const isHidden = observable.box(false);
    const feature = contribute(
      { id: "last", parentId: "help", label: "Last" },
      { id: "more", parentId: "help", label: "More", kind: "sub-menu", orderNumber: 1, isHidden },
      { id: "inner", parentId: "more", label: "Inner" },
    );

    registerFeature(di, feature);
    // "More" has order number 1 and comes before "Last", which has none, though it was contributed
    // after it.
    await expect.poll(() => menu).toContainEqual({ Help: [{ More: ["Inner"] }, "Last"] });

    // Hiding "more" takes "inner" along. The parent still exists, so no warning about a missing
    // one follows, as the last expectation checks.
    runInAction(() => isHidden.set(true));
    await expect.poll(() => menu).toContainEqual({ Help: ["Last"] });

    deregisterFeature(di, feature);
    await expect.poll(() => menu).toContainEqual({ Help: [] });
    expect(warnings).toEqual([]);
  });

  it("leaves out what has no place, and says so", async () => {
    // Registered before the start, so the very first menu is already built with the lost item
    // among the contributions.
    registerFeature(
      di,
      contribute(
        { id: "lost", parentId: "nowhere", label: "Lost" },
        { id: "about", parentId: "help", label: "About" },
      ),
    );
    await start();

    expect(menu).toContainEqual({ Help: ["About"] });
    expect(JSON.stringify(menu)).not.toContain("Lost");
    // The warning names the parent that is missing, not the item that asked for it.
    expect(warnings).toEqual(['[MENU]: cannot render menu item for missing parentIds: "nowhere"']);
  });

  it("is empty while ids clash, and says why", async () => {
    await start();
    // The id "view" already belongs to the View menu, and ids must be unique in the whole tree,
    // not just below one parent.
    const feature = contribute({ id: "view", parentId: "help", label: "View" });

    registerFeature(di, feature);
    // A clash empties the whole menu instead of dropping one of the two items.
    await expect.poll(() => menu).toEqual([]);
    expect(warnings).toEqual([
      'Failed to create application menu composite: Tried to create a composite but encountered non-unique ids: "view"',
    ]);

    deregisterFeature(di, feature);
    // Without the clash, View, Window and Help return, with no restart.
    await expect.poll(() => menu).toHaveLength(3);
  });
});
