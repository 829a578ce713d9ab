/*
 * Writes the active theme into the page before a window's frame starts, and again whenever it
 * changes. At the start it first waits for the user's preferences and the system's theme type, so
 * that the window doesn't begin in one theme and jump to another. The wait for the preferences is
 * limited.
 */
import { reaction } from "mobx";
import { beforeFrameStartsSecondInjectionToken } from "#core/application/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { logErrorInjectionToken, logWarningInjectionToken } from "#core/logging/contracts.ts";
import { delayInjectionToken } from "#core/timers/contracts.ts";
import { awaitInitializationOrTimeout } from "#core/utilities/promises/await-initialization.ts";
import { noop } from "#core/utilities/values/defined.ts";
import {
  resetThemeInjectable,
  userPreferencesPersistentStorageInjectable,
} from "#settings/user-preferences/contracts.ts";
import { activeThemeInjectionToken, type Theme } from "../contracts.ts";
import { keepLastTheme } from "./contracts.ts";
import { requestInitialSystemThemeTypeInjectable } from "./system-theme.ts";

/** Everything in the page takes its colours from the root's custom properties, so nothing is rendered for it. */
export const applyOstrelThemeInjectable = getInjectable({
  id: "apply-ostrel-theme",
  causesSideEffects: true,
  instantiate: (di) => {
    const logError = di.inject(logErrorInjectionToken);
    const resetTheme = di.inject(resetThemeInjectable);

    // An error is caught here, logged and answered by resetting the theme, so a theme that can't
    // be applied doesn't keep the window from starting.
    return (theme: Theme) => {
      try {
        const { style } = document.documentElement;

        // A colour `colorInfo` becomes the property `--colorInfo`. Properties are overwritten but
        // not removed. Nothing of the former theme stays behind, because the type `Theme` demands
        // a value for each colour name and for the gradient.
        for (const [name, value] of Object.entries({ ...theme.colors, ...theme.gradients })) {
          style.setProperty(`--${name}`, value);
        }

        // For what the browser draws: fields, lists and scroll bars.
        style.colorScheme = theme.type;
        // The second argument makes this a set rather than a flip: applying a light theme twice
        // keeps the class, and a dark one removes it.
        document.body.classList.toggle("theme-light", theme.type === "light");
        // Comes after the page has taken the theme, so one that fails on the way isn't kept.
        keepLastTheme(theme);
      } catch (error) {
        logError("Failed to apply active theme", error);
        resetTheme();
      }
    };
  },
});

/** How long a window waits for the user's preferences before it shows the default theme. */
export const initializeSystemThemeTimeoutMsInjectable = make(
  "initialize-system-theme-timeout-ms",
  () => 5_000,
);

export const initializeSystemThemeTypeInjectable = getInjectable({
  id: "initialize-system-theme-type",
  injectionToken: beforeFrameStartsSecondInjectionToken,
  instantiate: (di) => {
    const requestInitialSystemThemeType = di.inject(requestInitialSystemThemeTypeInjectable);
    const activeTheme = di.inject(activeThemeInjectionToken);
    const applyTheme = di.inject(applyOstrelThemeInjectable);

    // Two waits in a row: the storage itself is injected asynchronously, and only then can its
    // initialization be awaited.
    const untilPreferencesAreThere = async () => {
      const storage = await di.inject(userPreferencesPersistentStorageInjectable);
      await storage.waitUntilInitialized;
    };

    const waitForPreferences = () =>
      // Whoever loads them tells when it fails.
      awaitInitializationOrTimeout(untilPreferencesAreThere().catch(noop), {
        delay: di.inject(delayInjectionToken),
        logWarning: di.inject(logWarningInjectionToken),
        timeoutMs: di.inject(initializeSystemThemeTimeoutMsInjectable),
        context: "initialize-system-theme-type",
        storageName: "userPreferencesPersistentStorage",
      });

    return {
      run: async () => {
        // Both waits run side by side, so the start takes as long as the slower one. The reaction
        // must come after them, as `fireImmediately` applies whatever theme is active at that
        // moment.
        await Promise.all([waitForPreferences(), requestInitialSystemThemeType()]);
        // For as long as there is a page.
        reaction(() => activeTheme.get(), applyTheme, { fireImmediately: true });
      },
    };
  },
});
