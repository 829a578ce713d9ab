/*
 * Gives windows the system's theme type in two ways. A window that starts asks for it over the
 * request channel, and later changes are pushed to it over the message channel. Both read the same
 * observable, so they can't contradict each other.
 */
import { autorun } from "mobx";
import { onLoadOfApplicationInjectionToken } from "#core/application/contracts.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { operatingSystemThemeStateInjectable } from "#core/desktop-operations/main/contracts.ts";
import {
  getRequestChannelListenerInjectable,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import {
  initialSystemThemeTypeChannel,
  systemThemeTypeUpdateChannel,
  type ThemeType,
} from "../contracts.ts";

export const initialSystemThemeTypeHandler = getRequestChannelListenerInjectable({
  channel: initialSystemThemeTypeChannel,
  getHandler: (di) => {
    const themeType = di.inject(operatingSystemThemeStateInjectable);

    // Read at each request, so a window opened late gets the type of that moment.
    return () => themeType.get();
  },
});

export const emitSystemThemeTypeUpdateInjectable = make("emit-system-theme-type-update", (di) => {
  const sendMessage = di.inject(sendMessageToChannelInjectionToken);

  return (themeType: ThemeType) => sendMessage(systemThemeTypeUpdateChannel, themeType);
});

export const setupSystemThemeTypeUpdaterEmitterInjectable = getInjectable({
  id: "setup-system-theme-type-updater-emitter",
  injectionToken: onLoadOfApplicationInjectionToken,
  instantiate: (di) => {
    const themeType = di.inject(operatingSystemThemeStateInjectable);
    const emitUpdate = di.inject(emitSystemThemeTypeUpdateInjectable);

    return {
      // An autorun also runs once at the start, so the current type is sent on load and then again
      // after each change of the observable.
      run: () => {
        // For as long as the process lives.
        autorun(() => emitUpdate(themeType.get()));
      },
    };
  },
});
