/*
 * Runs the theme feature of a window against a stub of main. The first test keeps the substitute
 * for applying a theme and looks at its calls, while the others lift it and look at the real style
 * and class of the document. Preferences change through their observable boxes, the system's theme
 * through a message from main. All tests share one document, so what one leaves in its style is
 * there when the next begins.
 */
import { runInAction } from "mobx";
import { beforeEach, describe, expect, it, type Mock } from "vitest";
import type { Container } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import {
  getRequestChannelListenerInjectable,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import { messagingFeature } from "#core/messaging/feature.ts";
import { noop } from "#core/utilities/values/defined.ts";
import {
  colorThemeInjectable,
  terminalThemeInjectable,
  userPreferencesPersistentStorageInjectable,
} from "#settings/user-preferences/contracts.ts";
import { getApplicationStubForTesting } from "#testing/application-stub.ts";
import { getOverrideOf, substitute } from "#testing/overrides.ts";
import {
  activeThemeInjectionToken,
  initialSystemThemeTypeChannel,
  ostrelThemeDeclarationInjectionToken,
  ostrelThemesInjectionToken,
  systemThemeTypeUpdateChannel,
  type Theme,
  xtermColorThemeInjectable,
} from "../contracts.ts";
import { applyOstrelThemeInjectable } from "./apply-theme.ts";
import { showLastTheme } from "./contracts.ts";
import { themeRendererFeature } from "./feature.ts";

it("has a theme even when it learns neither the user's preferences nor the system's theme", async () => {
  const { mainDi, rendererDi, startApplication } = getApplicationStubForTesting({
    mainFeatures: [messagingFeature],
    rendererFeatures: [themeRendererFeature],
  });
  // Being async, it gives a rejected promise instead of throwing at the call. It serves both as
  // the storage of the preferences and as main's answer.
  const fail = async () => {
    throw new Error("not there");
  };
  const preferences = fail();
  // Without a listener the rejection could be reported as unhandled before the application awaits
  // it. `preferences` itself stays rejected.
  preferences.catch(noop);
  substitute(rendererDi, userPreferencesPersistentStorageInjectable, preferences);
  mainDi.register(
    getRequestChannelListenerInjectable({
      channel: initialSystemThemeTypeChannel,
      getHandler: () => fail,
    }),
  );
  const applyTheme = getOverrideOf(rendererDi, applyOstrelThemeInjectable);

  await startApplication();

  // Comparing the whole list also shows that the theme is applied just once.
  expect(applyTheme.mock.calls.map(([theme]) => theme.id)).toEqual(["ostrel-dark"]);
});

describe("a window", () => {
  let di: Container;
  let logError: Mock;
  let tellSystemTheme: (type: "dark" | "light") => void;

  const root = document.documentElement;
  // A custom property comes back as it was written, "#181A1C", where `backgroundColor` would be
  // turned into "rgb(24, 26, 28)".
  const getBackground = () => getComputedStyle(root).getPropertyValue("--mainBackground");
  // MobX runs its reactions before the outermost action returns, so an expectation can follow at
  // once.
  const prefer = (preference: ReturnType<typeof getPreference>) =>
    runInAction(() => di.inject(colorThemeInjectable).set(preference));
  const getPreference = () => di.inject(colorThemeInjectable).get();
  const getTheme = (id: string) => di.inject(ostrelThemesInjectionToken).get().get(id) as Theme;

  // Registers a changed copy of the dark theme while the application is already running. As
  // `changes` is spread last, it may replace the id "night" too.
  const declare = (changes: Partial<Theme>) => {
    const theme = { ...getTheme("ostrel-dark"), id: "night", ...changes };
    di.register(
      getInjectable({
        id: theme.id,
        injectionToken: ostrelThemeDeclarationInjectionToken,
        instantiate: () => theme,
      }),
    );
  };

  beforeEach(async () => {
    const { mainDi, rendererDi, startApplication } = getApplicationStubForTesting({
      mainFeatures: [messagingFeature],
      rendererFeatures: [themeRendererFeature],
    });
    di = rendererDi;
    logError = getOverrideOf(di, logErrorInjectionToken);
    // The feature brings along a substitute that does nothing. Unless it is lifted, no test here
    // would see the document change.
    di.unoverride(applyOstrelThemeInjectable);
    di.permitSideEffects(applyOstrelThemeInjectable);
    // This storage is ready at once and loads nothing, so the preferences keep their defaults,
    // among them "ostrel-dark".
    substitute(
      di,
      userPreferencesPersistentStorageInjectable,
      Promise.resolve({ loadAndStartSyncing: noop, waitUntilInitialized: Promise.resolve() }),
    );
    mainDi.register(
      getRequestChannelListenerInjectable({
        channel: initialSystemThemeTypeChannel,
        // The system is light while the preferred theme is dark, so the background tells which of
        // them is followed: "#ededed" or "#181A1C".
        getHandler: () => () => "light" as const,
      }),
    );
    tellSystemTheme = (type) =>
      mainDi.inject(sendMessageToChannelInjectionToken)(systemThemeTypeUpdateChannel, type);

    await startApplication();
  });

  it("follows the system when the user wants it to", () => {
    // Compared again after the way back from light to dark, to show that no property of the light
    // theme stays behind.
    const before = root.style.cssText;
    expect(getBackground()).toBe("#181A1C");

    prefer({ matchSystemTheme: true });
    expect(getBackground()).toBe("#ededed");
    expect(root.style.colorScheme).toBe("light");
    expect(document.body.className).toBe("theme-light");

    tellSystemTheme("dark");
    expect(document.body.className).toBe("");
    expect(root.style.cssText).toBe(before);

    prefer({ matchSystemTheme: false, ostrelThemeId: "ostrel-dark" });
    // The preference now names a theme, so news from the system must change nothing.
    tellSystemTheme("light");
    expect(root.style.cssText).toBe(before);
  });

  it("suits the system until the chosen theme is there", () => {
    const night = { matchSystemTheme: false, ostrelThemeId: "night" } as const;
    prefer(night);
    // No theme "night" is declared yet, so the light system decides.
    expect(getBackground()).toBe("#ededed");

    // Declaring the theme has to be enough: the preference isn't set a second time.
    declare({ colors: { ...getTheme("ostrel-dark").colors, mainBackground: "#000011" } });
    expect(getBackground()).toBe("#000011");
    expect(getPreference()).toEqual(night);
  });

  it("comes back from a theme that can't be shown", () => {
    // The theme is found by its id, but applying it fails for want of colours.
    declare({ colors: undefined as never });

    prefer({ matchSystemTheme: false, ostrelThemeId: "night" });
    // The preference itself goes back to its default, not just what is shown.
    expect(getPreference()).toEqual({ matchSystemTheme: false, ostrelThemeId: "ostrel-dark" });
    expect(getBackground()).toBe("#181A1C");
    expect(logError).toHaveBeenCalledOnce();
  });

  it("has terminals in another theme when the user wants it to", () => {
    const terminalColors = di.inject(xtermColorThemeInjectable);
    const choose = (themeId: string) =>
      runInAction(() =>
        di.inject(terminalThemeInjectable).set({ matchOstrelTheme: false, themeId }),
      );
    expect(terminalColors.get().background).toBe("#000000");

    choose("ostrel-light");
    expect(terminalColors.get().background).toBe("#ffffff");
    expect(di.inject(activeThemeInjectionToken).get().id).toBe("ostrel-dark");

    choose("missing");
    // An unknown id leads back to the background that terminals had at the start, although the
    // system is light.
    expect(terminalColors.get().background).toBe("#000000");
  });

  it("begins in the last theme", async () => {
    // Dropping the attribute removes all inline properties, as on a fresh page. Those found
    // afterwards come from `showLastTheme`.
    const showNewPage = () => {
      root.removeAttribute("style");
      showLastTheme();

      return getComputedStyle(root);
    };
    prefer({ matchSystemTheme: true });
    // The hexadecimal ed is 237, so this is the "#ededed" of the light theme.
    expect(showNewPage()).toMatchObject({
      backgroundColor: "rgb(237, 237, 237)",
      colorScheme: "light",
    });

    // As at the very first start
    await cookieStore.delete("last-theme");
    // With no cookie to match, `showLastTheme` falls back to the colour written out in it. This
    // test keeps that copy equal to the dark theme's real background.
    showNewPage();
    expect(getBackground()).toBe(getTheme("ostrel-dark").colors.mainBackground);
  });
});
