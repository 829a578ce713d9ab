import { observable, runInAction } from "mobx";
import { getInjectable } from "#core/container/injectable.ts";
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
export const systemThemeConfigurationInjectable = getInjectable({
  id: "system-theme-configuration",
  instantiate: () => observable.box<ThemeType>("dark"),
});

/** A window that learns nothing stays as it is until main tells of a change. */
export const requestInitialSystemThemeTypeInjectable = getInjectable({
  id: "request-initial-system-theme-type",
  instantiate: (di) => {
    const requestFromChannel = di.inject(requestFromChannelInjectionToken);
    const systemThemeType = di.inject(systemThemeConfigurationInjectable);
    const logWarning = di.inject(logWarningInjectionToken);

    return async () => {
      try {
        const themeType = await requestFromChannel(initialSystemThemeTypeChannel);
        runInAction(() => systemThemeType.set(themeType));
      } catch (error) {
        logWarning("[THEMES]: Could not learn whether the system is dark or light", error);
      }
    };
  },
});

export const systemThemeTypeUpdateListenerInjectable = getMessageChannelListenerInjectable({
  id: "main",
  channel: systemThemeTypeUpdateChannel,
  getHandler: (di) => {
    const systemThemeType = di.inject(systemThemeConfigurationInjectable);

    return (themeType) => runInAction(() => systemThemeType.set(themeType));
  },
});
