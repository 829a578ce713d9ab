/*
 * Keeps in one observable box whether the system is dark or light. Two ways lead into it: the
 * answer to a request that the window sends, and a message from main when the system changes. Both
 * write the same box, so its readers needn't know which of them spoke last.
 */
import { observable, runInAction } from "mobx";
import { make } from "#core/container/injectable.ts";
import { logWarningInjectionToken } from "#core/logging/contracts.ts";
import {
  getMessageChannelListenerInjectable,
  requestFromChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import {
  initialSystemThemeTypeChannel,
  systemThemeTypeUpdateChannel,
  type ThemeType,
} from "../contracts.ts";

/** Whether the system is dark or light, as main tells it. */
export const systemThemeConfigurationInjectable = make("system-theme-configuration", () =>
  observable.box<ThemeType>("dark"),
);

/** A window that learns nothing stays as it is until main tells of a change. */
export const requestInitialSystemThemeTypeInjectable = make(
  "request-initial-system-theme-type",
  (di) => {
    const requestFromChannel = di.inject(requestFromChannelInjectionToken);
    const systemThemeType = di.inject(systemThemeConfigurationInjectable);
    const logWarning = di.inject(logWarningInjectionToken);

    return async () => {
      try {
        const themeType = await requestFromChannel(initialSystemThemeTypeChannel);
        // What follows an `await` no longer belongs to an action that the caller may have opened,
        // so the write needs its own.
        runInAction(() => systemThemeType.set(themeType));
      } catch (error) {
        // The failure ends here and the promise still resolves. Whoever awaits it goes on with
        // "dark", which the box starts with, or with what an update has set meanwhile.
        logWarning("[THEMES]: Could not learn whether the system is dark or light", error);
      }
    };
  },
);

export const systemThemeTypeUpdateListenerInjectable = getMessageChannelListenerInjectable({
  id: "main",
  channel: systemThemeTypeUpdateChannel,
  getHandler: (di) => {
    const systemThemeType = di.inject(systemThemeConfigurationInjectable);

    return (themeType) => runInAction(() => systemThemeType.set(themeType));
  },
});
