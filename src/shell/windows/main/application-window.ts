/*
 * Defines the application window, shows it at the start and on a second launch, and ends the
 * application once no window is left to the user. A failed opening is reported to the user unless
 * the application is ending or the window was closed meanwhile. Unless the application is ending,
 * that failure leads to the same check as the disappearance of the last visible window: wait for
 * windows that are still starting, then quit if none is visible.
 */
import { computed, reaction, when } from "mobx";
import {
  onClosingOfApplicationInjectionToken,
  onLoadOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import {
  onSecondApplicationInstanceInjectable,
  requestQuitOfAppInjectable,
  shouldStartHiddenInjectable,
  showErrorPopupInjectable,
} from "#core/desktop-operations/main/contracts.ts";
import { logErrorInjectionToken, logInfoInjectionToken } from "#core/logging/contracts.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { appNameInjectable } from "#core/platform/contracts.ts";
import { applicationHasLoadedChannel } from "#core/processes/contracts.ts";
import { implement } from "#core/shared-functions/contracts.ts";
import { getTemporalStartableStoppable } from "#core/startables/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { formatUnknownError } from "#core/utilities/errors/error-texts.ts";
import { disposer } from "#core/utilities/events/disposer.ts";
import { isConnectionEnded } from "#desktop/connection/peer.ts";
import { hostHeaderBaseForInternalApisInjectionToken } from "#kube/internal-proxy/contracts.ts";
import {
  applicationWindowId,
  type WindowForMessaging,
  windowsForMessagingInjectionToken,
} from "#shell/window-messaging/contracts.ts";
import { showApplicationWindowInjectable } from "../contracts.ts";
import { applicationWindowInjectionToken, createOstrelWindowInjectable } from "./contracts.ts";
import { openWindowsInjectable } from "./ostrel-window.ts";

export const applicationWindowInjectable = provide(applicationWindowInjectionToken, (di) => {
  // Gives a handler for one action. Telemetry is only injected when the event occurs, not when the
  // window is created.
  const tell = (action: string) => () =>
    di.inject(tellTelemetryInjectionToken)({ name: "app", action, userInteraction: false });

  return di.inject(createOstrelWindowInjectable)({
    id: applicationWindowId,
    kind: "application-window",
    title: di.inject(appNameInjectable),
    defaultWidth: 1440,
    defaultHeight: 900,
    minWidth: 700,
    minHeight: 500,
    resizable: true,
    // The host is looked up at the time of the call, so creating the window doesn't yet need it.
    getContentSource: () => ({
      url: `https://${di.inject(hostHeaderBaseForInternalApisInjectionToken)}`,
    }),
    // Until then it has nothing to show, and should the start fail, it would hide the reason.
    beforeOpen: () => di.inject(requestFromChannelInjectionToken)(applicationHasLoadedChannel),
    onFocus: tell("focus"),
    onBlur: tell("blur"),
    onDomReady: tell("dom-ready"),
  });
});

export const applicationWindowForMessagingInjectable = getInjectable({
  id: "application-window-for-messaging",
  injectionToken: windowsForMessagingInjectionToken,
  instantiate: (di) => {
    const window = di.inject(applicationWindowInjectionToken);

    // The layout is undefined while the window is closed, so the list is empty then and has one
    // entry otherwise. Who observes it learns of opening and closing that way.
    return computed((): readonly WindowForMessaging[] =>
      window.layout.get() ? [{ id: applicationWindowId, window }] : [],
    );
  },
});

/** Windows that are still hidden don't count. */
export const hasVisibleWindowsInjectable = make("has-visible-windows", (di) => {
  const openWindows = di.inject(openWindowsInjectable);

  // Stops at the first visible window, and MobX tracks only what was read. That is enough: the
  // result can't turn false before that window hides or leaves, and then all are looked at again.
  return computed(() => [...openWindows].some(({ isVisible }) => isVisible.get()));
});

/** Ends the application unless a window shows or is about to: the user might not reach it without one. */
export const quitWithoutWindowsInjectable = make("quit-without-windows", (di) => async () => {
  const openWindows = di.inject(openWindowsInjectable);
  // With no open windows, or none starting, this goes on at once. A window that is starting isn't
  // visible yet, and without the wait it would be taken for missing.
  await when(() => [...openWindows].every(({ isStarting }) => !isStarting.get()));

  // Read only after the wait. If one window fails while another is opening, the other is visible
  // by now and the application stays; if it failed too, the application quits.
  if (!di.inject(hasVisibleWindowsInjectable).get()) {
    di.inject(logInfoInjectionToken)("[ELECTRON-WINDOW]: No window is left, so Ostrel quits");
    await di.inject(requestQuitOfAppInjectable)();
  }
});

export const showApplicationWindowImplementation = implement(
  showApplicationWindowInjectable,
  (di) => async () => {
    const logError = di.inject(logErrorInjectionToken);

    try {
      await di.inject(applicationWindowInjectionToken).start();
    } catch (error) {
      // Neither popup nor quit follows here, since the application is already on its way out.
      if (di.inject(desktopInjectionToken).isEnding()) {
        // The user has quit meanwhile.
        return;
      }

      // The user may close it while it still loads.
      if (!isConnectionEnded(error)) {
        logError("[ELECTRON-WINDOW]: The application window could not be opened", error);
        // Awaited, so the check for a quit comes after the message. Should the popup itself fail,
        // that is only logged, and the check still runs.
        await di
          .inject(showErrorPopupInjectable)("Ostrel Error", formatUnknownError(error))
          .catch((popupError) =>
            logError("[ELECTRON-WINDOW]: Could not tell the user", popupError),
          );
      }

      // Also reached when the user closed the window while it loaded, since that may have been the
      // only one.
      await di.inject(quitWithoutWindowsInjectable)();
    }
  },
);

/** Shows the application window at the start, and again when the user starts the application anew. */
export const showingOfWindows = getTemporalStartableStoppable({
  id: "showing-of-windows",
  getStartAndGetStopper: (di) => () => {
    const hasVisibleWindows = di.inject(hasVisibleWindowsInjectable);
    // Nobody awaits the promise, as failures of the start are dealt with inside the function.
    const show = () => void di.inject(showApplicationWindowInjectable)();

    // When started hidden there is no visible window from the beginning. The reaction below
    // doesn't quit then, because it runs on changes only and not for the value it starts with.
    if (!di.inject(shouldStartHiddenInjectable)()) {
      show();
    }

    // Both end when the application closes, so windows that vanish after that no longer lead to a
    // request to quit.
    return disposer(
      di.inject(onSecondApplicationInstanceInjectable)(show),
      reaction(
        () => hasVisibleWindows.get(),
        (isAnyVisible) => {
          // Runs when the last visible window hides or closes. One that is just opening in its
          // place still prevents the quit, because the function waits for it.
          if (!isAnyVisible) {
            void di.inject(quitWithoutWindowsInjectable)();
          }
        },
      ),
    );
  },
  whenToStart: onLoadOfApplicationInjectionToken,
  whenToStop: onClosingOfApplicationInjectionToken,
});
