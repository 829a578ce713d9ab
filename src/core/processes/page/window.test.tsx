/*
 * Runs the page feature in a browser, with a fake channel to main and local page services, and
 * checks how a window starts, fails, hands over and closes. `mainHasLoaded` plays the answer of
 * main: a start is held until the test resolves or rejects it. Phases, requests and hand-overs
 * push into the shared `events` list, whose order is compared. Container, services and list are
 * new for each test, while the document is shared.
 */
import { runInAction } from "mobx";
import { beforeEach, describe, expect, it, onTestFinished, vi } from "vitest";
import { page } from "vitest/browser";
import {
  afterApplicationIsLoadedInjectionToken,
  beforeApplicationIsLoadingInjectionToken,
  beforeFrameStartsFirstInjectionToken,
  beforeFrameStartsSecondInjectionToken,
  handOverBeforeUnloadInjectionToken,
  onClosingOfApplicationInjectionToken,
  startApplicationInjectionToken,
} from "#core/application/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { getInjectable, provide } from "#core/container/injectable.ts";
import { pageServicesInjectionToken } from "#core/desktop-access/page/contracts.ts";
import { closeApplicationRequest } from "#core/desktop-operations/contracts.ts";
import { reloadWindowInjectionToken } from "#core/desktop-operations/page/contracts.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import {
  environmentVariableAccessInjectionToken,
  environmentVariablesInjectionToken,
} from "#core/platform/contracts.ts";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import type { Peer } from "#desktop/connection/peer.ts";
import { createServices, type Services } from "#desktop/connection/services.ts";
import { startWindowInjectionToken } from "./contracts.ts";
import { applicationElectronRendererFeature } from "./feature.ts";

/**
 * The keys are what the runnables registered in `beforeEach` push into `events`.
 */
const phases = {
  beforeLoading: beforeApplicationIsLoadingInjectionToken,
  firstBeforeFrame: beforeFrameStartsFirstInjectionToken,
  secondBeforeFrame: beforeFrameStartsSecondInjectionToken,
  afterLoading: afterApplicationIsLoadedInjectionToken,
  closing: onClosingOfApplicationInjectionToken,
};

describe("a window", () => {
  let di: Container;
  let events: string[];
  let services: Services<Peer>;
  let mainHasLoaded: PromiseWithResolvers<{ environment: Record<string, string> }>;
  // Starts without the message box of `startWindowInjectionToken`, so a failure would reach the
  // test itself.
  const start = () => di.inject(startApplicationInjectionToken)();

  beforeEach(() => {
    di = createContainer("window");
    registerFeature(di, applicationElectronRendererFeature);
    events = [];
    services = createServices();
    mainHasLoaded = Promise.withResolvers();

    di.register(
      getInjectable({
        id: "request-from-channel",
        injectionToken: requestFromChannelInjectionToken,
        instantiate:
          () =>
          (channel, ..._request: unknown[]) => {
            // Records the request before it is answered, which shows that the window has asked and
            // is waiting.
            events.push(channel.id);

            // Whatever the channel, the answer is the one promise that the test controls.
            return mainHasLoaded.promise as Promise<never>;
          },
      }),
      provide(pageServicesInjectionToken, () => services),
      ...Object.entries(phases).map(([phase, injectionToken]) =>
        getInjectable({
          id: `during-${phase}`,
          injectionToken,
          instantiate: () => ({ run: async () => events.push(phase) }),
        }),
      ),
    );
  });

  it("starts once main has loaded, with the environment of main", async () => {
    // OWN is known to the window alone, and LANG is there to be overwritten.
    di.inject(environmentVariableAccessInjectionToken).update({ LANG: "en", OWN: "yes" });

    const started = start();
    // A turn of the timers lets the start go as far as it can without main: it has asked, and no
    // phase has run.
    await new Promise((resolve) => setTimeout(resolve));
    expect(events).toEqual(["application-has-loaded"]);

    mainHasLoaded.resolve({ environment: { LANG: "fi", HOME: "/home/anna" } });
    await started;
    // LANG goes from "en" to "fi", HOME is added, and OWN stays although main does not know it.
    expect(di.inject(environmentVariablesInjectionToken).get()).toEqual({
      LANG: "fi",
      HOME: "/home/anna",
      OWN: "yes",
    });
    // The first event is the request to main, checked above.
    expect(events.slice(1)).toEqual([
      ...["beforeLoading", "firstBeforeFrame", "secondBeforeFrame", "afterLoading"],
    ]);
  });

  it("closes before it answers main that asks for it", async () => {
    mainHasLoaded.resolve({ environment: {} });
    await start();

    // The handler for closing uses neither the request nor the peer, so an empty peer will do.
    await services.answer(closeApplicationRequest, undefined, {} as Peer);
    // The answer waits for the promise of closing, so by now the phase must have run.
    expect(events.at(-1)).toBe("closing");
  });

  it("hands over at once what it has when its page goes by itself, whatever fails", async () => {
    mainHasLoaded.resolve({ environment: {} });
    await start();
    const handOver = (id: string, run: () => void) =>
      getInjectable({
        id,
        injectionToken: handOverBeforeUnloadInjectionToken,
        instantiate: () => run,
      });
    // Registering after the start is early enough, because the hand-over collects its injectables
    // anew on each call.
    di.register(
      handOver("broken", () => {
        // Fails ahead of "notes", which has to be handed over all the same.
        throw new Error("nothing to hand over");
      }),
      handOver("notes", () => events.push("notes")),
    );

    dispatchEvent(new Event("beforeunload"));
    // Checked without waiting: a page that goes may get no further turn, so the hand-over has to
    // happen while the event is dispatched.
    expect(events.at(-1)).toBe("notes");

    dispatchEvent(new Event("pagehide"));
    // Closing is asynchronous and nobody awaits it here, so it is polled for.
    await expect.poll(() => events.at(-1)).toBe("closing");
  });

  it("hands over first what the user is still typing into a field", async () => {
    mainHasLoaded.resolve({ environment: {} });
    await start();
    const field = document.createElement("input");
    document.body.append(field);
    // The document outlives the test, and a field left behind would stay in it for the next one.
    onTestFinished(() => field.remove());
    // Stands for a field that takes its text when it is left.
    field.addEventListener("blur", () => events.push("field"));
    di.register(
      getInjectable({
        id: "store",
        injectionToken: handOverBeforeUnloadInjectionToken,
        instantiate: () => () => events.push("store"),
      }),
    );
    field.focus();

    await services.answer(closeApplicationRequest, undefined, {} as Peer);
    // The blur must come before the stores hand over, or they would miss the last text; closing
    // comes after both.
    expect(events.slice(-3)).toEqual(["field", "store", "closing"]);
    // The hand-over gives the focus back, since the page may stay after all.
    expect(document.activeElement).toBe(field);
  });

  it("says why it can't start, and lets the user try again", async () => {
    // Locators look only into shadow roots that are open.
    const { attachShadow } = Element.prototype;
    // Opens just the next shadow root that is attached, and still calls the real method, which was
    // picked up before the spy replaced it.
    vi.spyOn(Element.prototype, "attachShadow").mockImplementationOnce(function (this: Element) {
      return attachShadow.call(this, { mode: "open" });
    });
    const reload = vi.fn();
    di.register(
      getInjectable({
        id: "reload",
        injectionToken: reloadWindowInjectionToken,
        instantiate: () => reload,
      }),
    );
    // Fails the request to main, so the window never loads and the reason has to be told.
    mainHasLoaded.reject(new Error("Main is gone"));
    const started = di.inject(startWindowInjectionToken)();

    await expect.element(page.getByText("Main is gone")).toBeVisible();
    // The reload must wait for the user, who could not read the reason otherwise.
    expect(reload).not.toHaveBeenCalled();
    await page.getByRole("button", { name: "Reload" }).click();
    await started;
    expect(reload).toHaveBeenCalledOnce();
  });

  it("has the stylesheets of its features in the page", async () => {
    const foreign = document.createElement("style");
    // Has no id attribute, so it must survive each update. It also marks where the styles of this
    // test begin.
    document.head.append(foreign);
    const getStyles = () => {
      const styles = Array.from(document.head.querySelectorAll("style"));

      // Leaves out the styles that were in the head before this test.
      return styles.slice(styles.indexOf(foreign));
    };
    const getTexts = () => getStyles().map(({ textContent }) => textContent);

    const button = asStylesheet({ id: "button", css: "button {}" });
    const table = asStylesheet({ id: "table", css: "table {}" });
    di.register(button, table);
    mainHasLoaded.resolve({ environment: {} });
    await start();
    expect(getTexts()).toEqual(["", "button {}", "table {}"]);

    const [, buttonElement] = getStyles();
    // Both changes make one MobX action. Otherwise the autorun would see the list without "button"
    // in between, and would remove the element and append a new one after "table".
    runInAction(() => {
      di.deregister(button);
      di.register(asStylesheet({ id: "button", css: "button { color: red }" }));
    });
    expect(getTexts()).toEqual(["", "button { color: red }", "table {}"]);
    // The same element with new text, which therefore keeps its place before "table".
    expect(getStyles()[1]).toBe(buttonElement);

    // No action is needed for a single change; the element is gone as soon as the autorun has run.
    di.deregister(table);
    expect(getTexts()).toEqual(["", "button { color: red }"]);
  });
});
