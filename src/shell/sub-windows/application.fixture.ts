/*
 * Starts main and the application window's page as containers in one process, joined by a fake
 * message bridge. Main gets createWindow in place of the real window factory, so each window it
 * starts gets a page container of its own, built from the query in its address. A window's state
 * lives in two observables, layout and visibility, which the page, main and the test all affect
 * through the window's methods. Tests follow the windows through opened, and hold up or fail their
 * loading through loading.
 */
import { computed, observable, runInAction } from "mobx";
import { startApplicationInjectionToken } from "#core/application/contracts.ts";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import type { Feature } from "#core/container/features/feature.ts";
import { registerFeature } from "#core/container/features/register-feature.ts";
import { runAllTestUtilityRunnables } from "#core/container/substitutes.ts";
import { blockInjectablesOfOtherWindows } from "#core/container/window-only.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import { messageChannelListenerInjectionToken } from "#core/messaging/contracts.ts";
import type { Display } from "#desktop/contracts.ts";
import { hostHeaderBaseForInternalApisInjectionToken } from "#kube/internal-proxy/contracts.ts";
import {
  applicationWindowId,
  type SubWindowRef,
  subWindowRefInjectionToken,
} from "#shell/window-messaging/contracts.ts";
import {
  applicationWindowInjectionToken,
  createOstrelWindowInjectable,
  displaysInjectionToken,
  type OstrelWindow,
  type OstrelWindowLayout,
  type OstrelWindowOptions,
  windowPositionAtCursorInjectable,
} from "#shell/windows/main/contracts.ts";
import { getMessageBridgeFake } from "#testing/message-bridge.ts";
import { substitute } from "#testing/overrides.ts";
import { getMainDiForUnitTesting } from "#testing/substitute-containers.ts";
import { parseSubWindowSearchParams } from "./contracts.ts";
import { subWindowMainFeature } from "./main/feature.ts";
import { setNameOfPageInjectionToken } from "./page/contracts.ts";
import { subWindowRendererFeature } from "./page/feature.ts";

/**
 * The work areas meet at x 1600, and the second is less tall: the point 1700, 900 lies on neither.
 */
const displays: readonly Display[] = [
  { id: 1, isPrimary: true, workArea: { x: 0, y: 0, width: 1600, height: 1000 } },
  { id: 2, isPrimary: false, workArea: { x: 1600, y: 0, width: 1000, height: 800 } },
];

/** A window as it was made, and as it stands now. */
export type FakeWindow = OstrelWindow & {
  readonly options: OstrelWindowOptions;
  readonly page: () => Container;
};

/** Main and its windows in one process. Only what the desktop would do is made up. */
export const startApplication = async (feature: Feature) => {
  const bridge = getMessageBridgeFake();
  const opened: FakeWindow[] = [];
  // Read anew at each opening, so a test can replace mayEnd to hold back the next window, and set
  // failure while that one waits.
  const loading: { failure?: Error; mayEnd: Promise<unknown> } = { mayEnd: Promise.resolve() };

  const createPage = (
    ref: SubWindowRef | undefined,
    setTitle: (title: string) => void,
  ): Container => {
    const page = createContainer(ref?.id ?? applicationWindowId);
    // A page without a ref is the application window's. The ref also decides the container's id
    // and whether the page is told which sub-window it is.
    blockInjectablesOfOtherWindows(page, ref ? "sub-window" : "application");
    registerFeature(page, subWindowRendererFeature, feature);
    runAllTestUtilityRunnables(page);
    bridge.involveRendererLikeDi(page);
    substitute(page, setNameOfPageInjectionToken, setTitle);

    if (ref) {
      substitute(page, subWindowRefInjectionToken, ref);
    }

    return page;
  };

  const createWindow = (options: OstrelWindowOptions): OstrelWindow => {
    // Undefined while the window is closed. A layout without visibility means that it is starting.
    const layout = observable.box<OstrelWindowLayout | undefined>(undefined, { deep: false });
    const isVisible = observable.box(false);
    let page: Container | undefined;
    let start: Promise<void> | undefined;

    const change = (changes: Partial<OstrelWindowLayout>) =>
      runInAction(() => {
        const before = layout.get();

        // Without this check, a late change of title or state would give a closed window a layout
        // again.
        if (before) {
          layout.set({ ...before, ...changes });
        }
      });

    const end = () =>
      runInAction(() => {
        layout.set(undefined);
        isVisible.set(false);
        // Forgetting the promise lets the next start open the window anew, also after a failure.
        start = undefined;
      });

    const open = async () => {
      const { title, defaultWidth: width, defaultHeight: height, placement } = options;
      // Later spreads win: a default of 800 by 600 with the position 7, 8 opens there in that
      // size, and bounds from a placement override both.
      const bounds = { x: 0, y: 0, width, height, ...options.position, ...placement?.bounds };

      runInAction(() =>
        layout.set({
          title,
          bounds,
          normalBounds: bounds,
          state: placement?.state ?? "normal",
          isFocused: true,
          isResizable: options.resizable,
          minimumSize: { width: options.minWidth, height: options.minHeight },
        }),
      );
      // Listed before loading ends, so tests can also find windows that are still waiting or that
      // fail.
      opened.push(window);
      // Even a settled promise yields here, so start has been assigned before a failure can clear
      // it.
      await loading.mayEnd;

      if (loading.failure) {
        end();
        throw loading.failure;
      }

      const { search } = new URL(options.getContentSource().url);
      page = createPage(parseSubWindowSearchParams(search), (name) => change({ title: name }));
      await page.inject(startApplicationInjectionToken)();
      runInAction(() => isVisible.set(true));
    };

    const window: FakeWindow = {
      id: options.id,
      options,
      // The cast hides that there is no container until loading has ended.
      page: () => page as Container,
      isVisible: computed(() => isVisible.get()),
      connectedPage: computed(() => undefined),
      isStarting: computed(() => layout.get() !== undefined && !isVisible.get()),
      layout: computed(() => layout.get()),
      start: () => {
        // Calls during or after an opening share its promise, so only one page is made for it.
        start ??= open();

        return start;
      },
      show: async () => {},
      close: async () => {
        // A second close finds no layout, so onClose runs once for each opening, and by then the
        // window already counts as closed.
        if (layout.get()) {
          end();
          options.onClose?.();
        }
      },
      send: ({ channel, data }) => {
        for (const listener of page?.injectMany(messageChannelListenerInjectionToken) ?? []) {
          if (listener.channel.id === channel) {
            // Each listener gets a copy, so sides can't share objects that separate processes
            // couldn't share. Data that can't be cloned throws.
            listener.handler(structuredClone(data));
          }
        }
      },
      reload: async () => {},
      setBounds: async (bounds) => {
        const before = layout.get()?.bounds;

        if (before) {
          change({ bounds: { ...before, ...bounds }, state: "normal" });
        }
      },
      setState: async (state) => change({ state }),
      place: async ({ bounds, state = "normal" }) => {
        // Bounds go first, because setBounds resets the state to normal and would undo a state set
        // before it.
        await window.setBounds(bounds ?? {});
        change({ state });
      },
      focus: async () => change({ isFocused: true }),
    };

    return window;
  };

  const main = getMainDiForUnitTesting({
    useMessagingBridge: false,
    additionalFeatures: [subWindowMainFeature],
  });
  bridge.involveMainLikeDi(main);
  substitute(main, createOstrelWindowInjectable, createWindow);
  substitute(main, hostHeaderBaseForInternalApisInjectionToken, "ostrel.localhost:1");
  substitute(main, displaysInjectionToken, observable.box(displays, { deep: false }) as never);
  substitute(main, desktopInjectionToken, { windows: { displays: async () => displays } } as never);
  substitute(main, windowPositionAtCursorInjectable, async () => ({ x: 7, y: 8 }));

  const applicationWindow = createWindow({
    id: applicationWindowId,
    kind: "application-window",
    title: "Ostrel",
    defaultWidth: 1440,
    defaultHeight: 900,
    minWidth: 700,
    minHeight: 500,
    resizable: true,
    // Has no query, so no ref is parsed from it and open creates the application window's page.
    getContentSource: () => ({ url: "https://ostrel.localhost:1" }),
  }) as FakeWindow;
  substitute(main, applicationWindowInjectionToken, applicationWindow);
  await main.inject(startApplicationInjectionToken)();
  await applicationWindow.start();
  // Starting the application window has listed it too; emptied, the array holds only what is
  // opened from here on.
  opened.length = 0;

  return { main, window: applicationWindow.page(), opened, loading };
};
