/*
 * Runs main's feature in a container whose system, window, messages and log are overridden. What
 * reaches them goes into one list, so a test can check the order across all of them. Addresses
 * enter through the listener that the feature itself attaches.
 */
import { computed, observable, runInAction } from "mobx";
import { beforeEach, describe, expect, it } from "vitest";
import {
  beforeElectronIsReadyInjectionToken,
  startApplicationInjectionToken,
} from "#core/application/contracts.ts";
import type { Container } from "#core/container/di.ts";
import {
  onOpenUrlInjectable,
  setAsDefaultProtocolClientInjectable,
} from "#core/desktop-operations/main/contracts.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
import { runManySyncInjectionToken } from "#core/run-many/contracts.ts";
import {
  applicationWindowInjectionToken,
  applicationWindowIsCompleteInjectionToken,
} from "#shell/windows/main/contracts.ts";
import { getOverrideOf, substitute } from "#testing/overrides.ts";
import { getMainDiForUnitTesting } from "#testing/substitute-containers.ts";
import {
  ostrelProtocolInternalChannel,
  ostrelProtocolInvalidChannel,
  ostrelProtocolRouterInjectionToken,
} from "../contracts.ts";
import { urlRouterMainFeature } from "./feature.ts";

describe("an address that the system has the application open", () => {
  // Shared by the tests, so the set-up has to clear it. A new empty object is enough to count as a
  // page.
  const connectedPage = observable.box<object | undefined>(undefined, { deep: false });
  let di: Container;
  let events: unknown[];
  let openUrl: (address: string) => void;

  const start = () => di.inject(startApplicationInjectionToken)();
  const loadPage = async () => {
    runInAction(() => connectedPage.set({}));
  };

  beforeEach(() => {
    di = getMainDiForUnitTesting({ additionalFeatures: [urlRouterMainFeature] });
    events = [];
    // Keeps the listener, so that a test can play the system by calling openUrl. The returned
    // function takes the place of the one that stops listening.
    getOverrideOf(di, onOpenUrlInjectable).mockImplementation((listener) => {
      openUrl = listener;

      return () => {};
    });
    getOverrideOf(di, setAsDefaultProtocolClientInjectable);
    getOverrideOf(di, logErrorInjectionToken).mockImplementation((message) => events.push(message));
    runInAction(() => connectedPage.set(undefined));
    substitute(
      di,
      applicationWindowIsCompleteInjectionToken,
      computed(() => connectedPage.get() !== undefined),
    );
    // Records the call before its promise settles, so the window comes before main's handler in
    // the list.
    substitute(di, applicationWindowInjectionToken, {
      start: async () => void events.push("shows the window"),
    } as never);
    di.override(sendMessageToChannelInjectionToken, () => (channel, message?: unknown) => {
      events.push([channel, message]);
    });
    // Runs just the steps before Electron is ready. They attach the listener and so fill openUrl,
    // while the application itself has not started.
    di.inject(runManySyncInjectionToken)(beforeElectronIsReadyInjectionToken)();
  });

  it("waits for main, then for the application window's page, and reaches each once", async () => {
    await Promise.resolve();
    // Comes before its route is added and before loading ends. It can match later only because
    // routing waits for loading.
    openUrl("ostrel://app/early");
    di.inject(ostrelProtocolRouterInjectionToken).addInternalHandler("/early", () =>
      events.push("handled in main"),
    );
    expect(events).toEqual([]);

    await start();
    await expect.poll(() => events).toEqual(["shows the window", "handled in main"]);

    events = [];
    // The message has waited for a complete window. The list was emptied before, so the message
    // stands alone in it.
    await loadPage();
    const early = { rawUrl: "ostrel://app/early", attempt: "matched" };
    expect(events).toEqual([[ostrelProtocolInternalChannel, early]]);

    // Takes the page away again, so that the next message has to wait too.
    runInAction(() => connectedPage.set(undefined));
    // URL parsing turns the scheme into lower case, so the address is accepted and the message
    // carries the normalized form.
    openUrl("OSTREL://app/later?tab=logs");
    await expect.poll(() => events.at(-1)).toBe("shows the window");
    await loadPage();
    const later = { rawUrl: "ostrel://app/later?tab=logs", attempt: "missing" };
    expect(events.slice(-1)).toEqual([[ostrelProtocolInternalChannel, later]]);
    // The early message, the window and the later message. The early one does not come again when
    // the window is complete for the second time.
    expect(events).toHaveLength(3);
  });

  // The cases fail at different steps: at the scheme, at the host, in the handler and in parsing.
  // The second and the third get far enough to show the window first.
  it.each([
    ["https://example.com/open", "invalid protocol"],
    ["ostrel://elsewhere/open", "invalid host"],
    ["ostrel://app/failing", "some failure"],
    ["ostrel", "Invalid URL"],
  ])("is told to be wrong: %s", async (rawUrl, error) => {
    await start();
    await loadPage();
    di.inject(ostrelProtocolRouterInjectionToken).addInternalHandler("/failing", () => {
      throw new Error("some failure");
    });

    openUrl(rawUrl);

    // Leaves out the showing of the window, which happens in just some of the cases. The message
    // is expected before the log entry.
    await expect
      .poll(() => events.filter((event) => event !== "shows the window"))
      .toEqual([[ostrelProtocolInvalidChannel, { rawUrl, error }], `[PROTOCOL ROUTER]: ${error}`]);
  });
});
