/*
 * Draws whole windows in a real browser page, from a container with the frame's feature, and
 * checks what the page shows and which failures are logged. Contributions are registered in the
 * container, the application is started through it, and the tests then read the `#app` element
 * that the setup adds. The real rendering takes the place of its override, so order, failures and
 * unmounting go through React itself. The nested group first marks the address, to play a page
 * that was loaded again after going down.
 */
import { runInAction } from "mobx";
import { type ComponentType, lazy, type ReactNode } from "react";
import { beforeEach, describe, expect, it, type Mock, vi } from "vitest";
import { userEvent } from "vitest/browser";
import {
  closeApplicationInjectionToken,
  startApplicationInjectionToken,
} from "#core/application/contracts.ts";
import type { Container } from "#core/container/di.ts";
import { getInjectable } from "#core/container/injectable.ts";
import {
  contributionFailedInjectionToken,
  tellsOfWindowGoingDownInjectionToken,
  wentDownSearchParam,
  windowContentFailedInjectionToken,
} from "#core/failures/contracts.ts";
import { logErrorInjectionToken } from "#core/logging/contracts.ts";
import { showErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { sendErrorTelemetryEventInjectionToken } from "#core/telemetry/contracts.ts";
import { isModalOpen } from "#desktop/page/dialogs/modal.ts";
import { getOverrideOf, substitute } from "#testing/overrides.ts";
import { act } from "#testing/page/act.ts";
import { getRendererDiForUnitTesting } from "#testing/substitute-containers.ts";
import {
  reactApplicationChildInjectionToken,
  reactApplicationHigherOrderComponentInjectionToken,
  rootLayoutCentreComponentInjectionToken,
  rootLayoutTopComponentInjectionToken,
} from "../contracts.ts";
import { rootLayoutFeature } from "./feature.ts";
import { renderInjectable } from "./render.tsx";
import { pageBeforeWentDownInjectable } from "./window-went-down.ts";

describe("a window", () => {
  let di: Container;
  let logError: Mock;
  let app: HTMLElement;

  // Wrapped in `act`, so that the updates and effects React has queued during the start are done
  // before a test looks at the page.
  const start = () => act(() => di.inject(startApplicationInjectionToken)());

  // Registers within a MobX action, because the lists of contributions may be observed already, as
  // when the top bar changes after the start. The injectable is returned so that a test can
  // deregister it.
  const contribute = (
    injectionToken: typeof reactApplicationChildInjectionToken,
    id: string,
    Component: ComponentType,
  ) => {
    const injectable = getInjectable({ id, injectionToken, instantiate: () => Component });
    runInAction(() => di.register(injectable));

    return injectable;
  };

  // Fails on each rendering. As it never returns, TypeScript infers `never`, which lets it pass as
  // a component.
  const Broken = () => {
    throw new Error("broken");
  };

  beforeEach(() => {
    // React tells there of every failure, too.
    vi.spyOn(console, "error").mockReturnValue();
    // The rendering looks for `#app` and expects to find it, so the element has to be in the page
    // before the start.
    app = document.createElement("div");
    app.id = "app";
    document.body.append(app);

    di = getRendererDiForUnitTesting({ additionalFeatures: [rootLayoutFeature] });
    // The container for unit tests overrides these two. Without the real rendering, `#app` would
    // stay empty whatever was contributed.
    di.unoverride(renderInjectable);
    di.unoverride(pageBeforeWentDownInjectable);
    // `renderInjectable` declares that it causes side effects, so lifting its override is not
    // enough.
    di.permitSideEffects();
    logError = getOverrideOf(di, logErrorInjectionToken);

    // Vitest runs the function that `beforeEach` returns after each test, so the next one finds
    // just its own `#app` and an unspied console.
    return () => {
      app.remove();
      vi.restoreAllMocks();
    };
  });

  it("shows what features contribute, in the order of their ids, without what fails", async () => {
    // Registered as b, broken, C, a. Compared as English text they come out as a, b, broken, C,
    // whereas a plain comparison of character codes would put the capital C first.
    contribute(reactApplicationChildInjectionToken, "b", () => "second ");
    contribute(reactApplicationChildInjectionToken, "broken", Broken);
    contribute(reactApplicationChildInjectionToken, "C", () => "third ");
    contribute(reactApplicationChildInjectionToken, "a", () => "first ");
    // Its promise never settles, so it stays suspended. The others have to show all the same, and
    // its place adds no text.
    contribute(
      reactApplicationChildInjectionToken,
      "still-loading",
      lazy(() => new Promise(() => {})),
    );
    const tellOfFailure = vi.fn();
    const getListener = (id: string, listener: () => void) =>
      getInjectable({
        id,
        injectionToken: contributionFailedInjectionToken,
        instantiate: () => listener,
      });
    // The one that throws is registered before the other, which shows that its failure is logged
    // and does not keep the next from being told.
    di.register(
      getListener("failing", () => {
        throw new Error("no help");
      }),
      getListener("listener", tellOfFailure),
    );
    await start();

    expect(app.textContent).toBe("first second third ");
    expect(tellOfFailure).toHaveBeenCalledExactlyOnceWith(new Error("broken"), {
      surface: "react-application-child",
      id: "broken",
    });
    expect(logError.mock.calls).toEqual([
      [
        '[CONTRIBUTION]: "react-application-child:broken" failed to render, and was left out',
        new Error("broken"),
      ],
      ["[CONTRIBUTION]: telling of the failure failed", new Error("no help")],
    ]);

    // Closing runs the stopper that the start returned, and that unmounts the React root.
    await act(() => di.inject(closeApplicationInjectionToken)());
    expect(app.textContent).toBe("");
  });

  it("stands in what features put around it, the first outermost", async () => {
    const getSurrounding = (id: string) =>
      getInjectable({
        id,
        injectionToken: reactApplicationHigherOrderComponentInjectionToken,
        instantiate:
          () =>
          ({ children }: { readonly children: ReactNode }) => <section id={id}>{children}</section>,
      });
    di.register(getSurrounding("first"), getSurrounding("second"));
    contribute(reactApplicationChildInjectionToken, "view", () => "View");
    await start();

    expect(app.querySelector("#first > #second")?.textContent).toBe("View");
  });

  it("fills its frame as features come and go", async () => {
    // Counts how often the centre is drawn, which has to stay at 1 while the top bar changes.
    let renderings = 0;
    contribute(rootLayoutCentreComponentInjectionToken, "view", () => {
      renderings += 1;

      return "View";
    });
    // A place shows only the first of its components, so this text must not turn up.
    contribute(rootLayoutCentreComponentInjectionToken, "later-view", () => "Later view");
    await start();
    const main = app.querySelector("main");
    expect(app.textContent).toBe("View");

    let topBar: ReturnType<typeof contribute> | undefined;
    const showTopBar = (Component: ComponentType) =>
      act(() =>
        runInAction(() => {
          // Taking the old one out and putting the new one in is a single action, so observers do
          // not see the empty place in between.
          if (topBar) {
            di.deregister(topBar);
          }

          topBar = contribute(rootLayoutTopComponentInjectionToken, "top-bar", Component);
        }),
      );
    await showTopBar(Broken);
    expect(app.textContent).toBe("View");
    // A new function is another component to React, though it fails in the same way. It is tried
    // afresh, hence the second entry in the log.
    await showTopBar(() => Broken());
    expect(logError).toHaveBeenCalledTimes(2);

    await showTopBar(() => "Top ");
    expect(app.textContent).toBe("Top View");
    // The same `main` element and a single rendering show that the centre was not built anew.
    expect(app.querySelector("main")).toBe(main);
    expect(renderings).toBe(1);
  });

  it("keeps no measures of React's development build, but those of others", async () => {
    // Carries none of the details by which React's measures are recognised, so it has to survive
    // the clearing.
    performance.measure("own");
    contribute(reactApplicationChildInjectionToken, "view", () => "View");
    await start();

    // A `PerformanceObserver` calls back some time after the measures were made, so the result has
    // to be polled for.
    await expect
      .poll(() => performance.getEntriesByType("measure").map(({ name }) => name))
      .toEqual(["own"]);
  });

  it("is empty when what surrounds everything fails, and tells who can help", async () => {
    const help: unknown[] = [];
    const getHelper = (id: string, helper: (error: unknown) => void) =>
      getInjectable({
        id,
        injectionToken: windowContentFailedInjectionToken,
        instantiate: () => helper,
      });
    // Telemetry fails with a rejected promise and `helpless` with a throw, which take different
    // ways into the log. `helper`, registered after both, still has to get the error.
    di.register(
      getInjectable({
        id: "telemetry",
        injectionToken: sendErrorTelemetryEventInjectionToken,
        instantiate: () => async () => {
          throw new Error("offline");
        },
      }),
      getHelper("helpless", () => {
        throw new Error("no help");
      }),
      getHelper("helper", (error) => help.push(error)),
      getInjectable({
        id: "broken",
        injectionToken: reactApplicationHigherOrderComponentInjectionToken,
        instantiate: () => Broken as ComponentType<{ readonly children: ReactNode }>,
      }),
    );
    await start();

    // The failing component stands around all children, so only the outermost boundary is left to
    // catch it, and that one shows nothing.
    expect(app.innerHTML).toBe("");
    expect(help).toEqual([new Error("broken")]);
    expect(logError.mock.calls.map(([message]) => message)).toEqual([
      "[REACT-APPLICATION]: what the window shows failed to render",
      "[REACT-APPLICATION]: telling of the failure failed",
      '[ORPHAN-PROMISE]: "send-window-content-failure" failed',
    ]);
  });

  describe("whose page went down", () => {
    const getAnswerer = (id: string, answer: () => Promise<boolean>) =>
      getInjectable({
        id,
        injectionToken: tellsOfWindowGoingDownInjectionToken,
        instantiate: () => answer,
      });
    // Its rejection must neither hold back the notice nor keep another answer from being heard.
    const failing = getAnswerer("failing", async () => {
      throw new Error("no answer");
    });
    let notices: string[];

    beforeEach(() => {
      // The mark has to be in the address before the start, which is when it is looked for.
      // `replaceState` sets it without loading the test's own page again.
      const address = new URL(location.href);
      address.searchParams.set(wentDownSearchParam, "true");
      history.replaceState(null, "", address);
      notices = [];
    });

    const showNotifications = () =>
      substitute(di, showErrorNotificationInjectionToken, (message) => {
        notices.push(String(message));

        return () => {};
      });

    it("says so once", async () => {
      showNotifications();
      di.register(failing);
      await start();

      expect(notices).toEqual(["The Ostrel window stopped working, so Ostrel reloaded it."]);
      expect(location.search).not.toContain(wentDownSearchParam);
    });

    it("says so in a box where there are no notifications", async () => {
      // No notifications are substituted here, which is what makes the notice fall back to a
      // modal.
      await start();

      expect(isModalOpen()).toBe(true);
      await userEvent.keyboard("{Enter}");
      expect(isModalOpen()).toBe(false);
    });

    it("leaves it to who knows more", async () => {
      showNotifications();
      di.register(
        failing,
        getAnswerer("extensions", async () => true),
      );
      await start();

      // One answer of true is enough to hold back the general notice, even though the other
      // answerer rejects.
      expect(notices).toEqual([]);
      expect(logError).toHaveBeenCalledOnce();
    });
  });
});
