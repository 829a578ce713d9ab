/*
 * Brings a session into sight and tells whether it was found. A window of its own comes first;
 * otherwise the registered revealers are asked one after another, until one returns true.
 */
import { provide } from "#core/container/injectable.ts";
import { revealTerminalInjectionToken, showTerminalInjectionToken } from "../contracts.ts";
import {
  findSessionElsewhereInjectable,
  windowsOfSessionsInjectable,
} from "./sessions-elsewhere.ts";

export const showTerminalInjectable = provide(
  showTerminalInjectionToken,
  (di) => async (sessionId) => {
    if (di.inject(findSessionElsewhereInjectable)(sessionId)) {
      await di.inject(windowsOfSessionsInjectable).focus(sessionId);

      return true;
    }

    for (const reveal of di.injectMany(revealTerminalInjectionToken)) {
      if (await reveal(sessionId)) {
        return true;
      }
    }

    return false;
  },
);
