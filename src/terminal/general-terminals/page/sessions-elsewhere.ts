/*
 * Tells one window about the terminal sessions that others show. A sub-window sends its full list
 * of resumptions when that list changes, and again when asked; the application window stores the
 * latest list per sub-window in an observable map. Lookups search that map and pass over windows
 * that no longer exist, so a view that reads them reactively switches as sub-windows come and go.
 * The request goes out once the application window has loaded, which covers sub-windows that were
 * telling before it listened.
 */
import { observable, reaction, runInAction } from "mobx";
import {
  anytimeAfterApplicationIsLoadedInjectionToken,
  onClosingOfApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { getInjectable, make, provide } from "#core/container/injectable.ts";
import { applicationWindowOnly, subWindowOnly } from "#core/container/window-only.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import {
  getMessageChannel,
  getMessageChannelListenerInjectable,
  messageChannelSenderForInjectionToken,
  voidMessageChannelSenderForInjectionToken,
} from "#core/messaging/contracts.ts";
import {
  dismissSubWindowInjectionToken,
  getSubWindowKey,
  hasSubWindowReactiveInjectionToken,
  raiseSubWindowInjectionToken,
  type SubWindow,
  toSubWindow,
} from "#shell/sub-windows/contracts.ts";
import {
  type SubWindowRef,
  subWindowRefInjectionToken,
} from "#shell/window-messaging/contracts.ts";
import { type TerminalResumption, terminalSessionsElsewhereInjectionToken } from "../contracts.ts";
import { terminalSessionsInjectable } from "./terminal-sessions.ts";

// The application window knows which sessions are shown in windows of their own, and how to go on with them.

type SessionsOfWindow = {
  readonly window: SubWindowRef;
  /**
   * The whole list, not a change to it. A window with nothing left sends an empty one, which then
   * matches no session.
   */
  readonly sessions: readonly (TerminalResumption & { readonly sessionId: string })[];
};

const sessionsOfSubWindowChannel = getMessageChannel<SessionsOfWindow>(
  "terminal-sessions-of-sub-window",
);
const askForSessionsChannel = getMessageChannel("ask-for-terminal-sessions-of-sub-windows");

// In sub-windows

export const tellOfSessionsInjectable = getInjectable({
  id: "tell-of-terminal-sessions",
  tags: [subWindowOnly],
  instantiate: (di) => {
    const send = di.inject(messageChannelSenderForInjectionToken)(sessionsOfSubWindowChannel);

    return (sessions: SessionsOfWindow["sessions"]) =>
      send({ window: di.inject(subWindowRefInjectionToken), sessions });
  },
});

export const keepTellingOfSessionsInjectable = getInjectable({
  id: "keep-telling-of-terminal-sessions",
  injectionToken: anytimeAfterApplicationIsLoadedInjectionToken,
  tags: [subWindowOnly],
  instantiate: (di) => ({
    run: () => {
      const sessions = di.inject(terminalSessionsInjectable);
      // The effect runs for changes after this point, not for the list as it is at the start; that
      // one is sent when the application window asks.
      reaction(() => sessions.resumptions.get(), di.inject(tellOfSessionsInjectable));
    },
  }),
});

export const answerWithSessionsInjectable = getMessageChannelListenerInjectable({
  id: "answer",
  channel: askForSessionsChannel,
  tags: [subWindowOnly],
  // Reads the list at the moment of asking and uses the same sender as the reaction, so both ways
  // fill the same entry of the map.
  getHandler: (di) => () =>
    di.inject(tellOfSessionsInjectable)(di.inject(terminalSessionsInjectable).resumptions.get()),
});

export const leaveSessionsOfClosingWindowInjectable = getInjectable({
  id: "leave-terminal-sessions-of-closing-window",
  injectionToken: onClosingOfApplicationInjectionToken,
  tags: [subWindowOnly],
  // Leaving hands the screen over and leaves the shell to the next page that opens the session.
  // Destroying the sessions here would end their shells.
  instantiate: (di) => ({ run: () => di.inject(terminalSessionsInjectable).leaveAll() }),
});

// In the application window

export const sessionsOfSubWindowsInjectable = make("terminal-sessions-of-sub-windows", () =>
  observable.map<string, SessionsOfWindow>([], { deep: false }),
);

export const followSessionsOfSubWindowsInjectable = getMessageChannelListenerInjectable({
  id: "follow",
  channel: sessionsOfSubWindowChannel,
  tags: [applicationWindowOnly],
  getHandler: (di) => {
    const windows = di.inject(sessionsOfSubWindowsInjectable);

    // Replaces the former entry of the same window: told of session a, and later of a and b, the
    // map holds one entry with a and b. The map is shallow, so readers notice a list that is
    // replaced, not one altered in place.
    return (told) => runInAction(() => windows.set(getSubWindowKey(told.window), told));
  },
});

export const askForSessionsInjectable = getInjectable({
  id: "ask-for-terminal-sessions-of-sub-windows",
  injectionToken: anytimeAfterApplicationIsLoadedInjectionToken,
  tags: [applicationWindowOnly],
  instantiate: (di) => ({
    run: di.inject(voidMessageChannelSenderForInjectionToken)(askForSessionsChannel),
  }),
});

/** A session that another window shows, and that window. Read reactively. */
export const findSessionElsewhereInjectable = make("find-terminal-session-elsewhere", (di) => {
  const windows = di.inject(sessionsOfSubWindowsInjectable);

  return (
    sessionId: string,
  ): { readonly window: SubWindow; readonly session: TerminalResumption } | undefined => {
    for (const { window: ref, sessions } of windows.values()) {
      const window = toSubWindow(ref);
      const session = sessions.find((each) => each.sessionId === sessionId);

      // An entry stays in the map after its window closes, so a match counts only while that
      // window exists. Reading this reactively makes an observer run again when the window goes,
      // and after a stale match the search continues with the next window.
      if (session && di.inject(hasSubWindowReactiveInjectionToken, window).get()) {
        return { window, session };
      }
    }

    return undefined;
  };
});

export const terminalSessionsElsewhereInjectable = provide(
  terminalSessionsElsewhereInjectionToken,
  (di) => {
    const findElsewhere = di.inject(findSessionElsewhereInjectable);

    return { resumptionOf: (sessionId) => findElsewhere(sessionId)?.session };
  },
);

/** The actions for a session that has a window of its own. */
export const windowsOfSessionsInjectable = make("windows-of-terminal-sessions", (di) => {
  const findElsewhere = di.inject(findSessionElsewhereInjectable);
  const logError = di.inject(logErrorInjectionToken);

  // Looks the window up at the time of the call, not when the actions are made. Without a window
  // nothing happens, and a rejection from `act` is logged rather than passed on to the caller.
  const withWindow =
    (failure: string, act: (window: SubWindow) => Promise<void>) => async (sessionId: string) => {
      const window = findElsewhere(sessionId)?.window;

      try {
        await (window && act(window));
      } catch (error) {
        logError(`[TERMINAL]: failed to ${failure} "${sessionId}"`, error);
      }
    };

  return {
    focus: withWindow(
      "focus the window of the terminal session",
      di.inject(raiseSubWindowInjectionToken),
    ),
    restore: withWindow("restore the terminal session", di.inject(dismissSubWindowInjectionToken)),
  };
});
