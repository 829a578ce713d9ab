import { runInAction } from "mobx";
import {
  closeApplicationInjectionToken,
  startApplicationInjectionToken,
} from "#core/application/contracts.ts";
import type { Registrable } from "#core/container/bunch.ts";
import { createContainer } from "#core/container/container.ts";
import type { Container } from "#core/container/di.ts";
import type { Feature } from "#core/container/features/feature.ts";
import { cleanupFeatureCore, registerFeature } from "#core/container/features/register-feature.ts";
import { runAllTestUtilityRunnables } from "#core/container/substitutes.ts";
import { fsInjectable, getOverrideForFs } from "#storage/file-system/main/contracts.ts";
import { getAnsweringAtOnce } from "./answering-at-once.ts";
import { mainBaseFeatures, windowBaseFeatures } from "./base-features.ts";
import { getMessageBridgeFake } from "./message-bridge.ts";
import { getOverridesFor } from "./overrides.ts";
import type { Screen } from "./page/screen.ts";

/** Only in a page something can be shown. */
const page =
  typeof document === "undefined"
    ? undefined
    : { ...(await import("./page/screen.ts")), ...(await import("./page/act.ts")) };

const change = (action: () => void) => {
  const changeAtOnce = () => runInAction(action);

  page ? page.actAtOnce(changeAtOnce) : changeAtOnce();
};

/** A container that can be emptied and filled again, also with what the test has added to it. */
const createSide = (
  id: string,
  features: readonly Feature[],
  involveInBridge: (di: Container) => void,
) => {
  const container = createContainer(id);
  const added = new Set<Registrable>();

  const fill = () =>
    runInAction(() => {
      registerFeature(container, ...new Set(features));
      container.register(...added);
      involveInBridge(container);
    });

  const di: Container = {
    ...container,
    register: (...items) => {
      change(() => container.register(...items));

      for (const item of items) {
        added.add(item);
      }
    },
    deregister: (...items) => {
      change(() => container.deregister(...items));

      for (const item of items) {
        added.delete(item);
      }
    },
  };

  fill();
  runAllTestUtilityRunnables(container);

  return {
    di: { ...di, ...getOverridesFor(di) },
    start: () => container.inject(startApplicationInjectionToken)(),
    close: () => container.inject(closeApplicationInjectionToken)(),
    empty: () => {
      cleanupFeatureCore(container);
      container.purgeAllButOverrides();
    },
    refill: () => {
      fill();
      // The overrides are still there, and with them those of the test.
      runAllTestUtilityRunnables({ ...container, override: () => {} });
    },
  };
};

/**
 * The application as a test sees it: a main process and a window, joined in one process, where every
 * feature's substitutes are in place and files are kept in memory.
 *
 *     const { discover, startApplication } = getApplicationStubForTesting({
 *       mainFeatures: [notesFeatureForMain],
 *       rendererFeatures: [notesFeature],
 *     });
 *     await startApplication();
 *     await discover.getSingleElement("add-note").click();
 *
 * What the window shows is there to be seen and used in tests that run in a page (`*.test.tsx`). What such a
 * test changes without it goes into `act`, so that the window shows it: `await act(() => flag.set(false))`.
 */
export const getApplicationStubForTesting = ({
  mainFeatures = [],
  rendererFeatures = [],
  asyncMessageBridge = false,
}: {
  readonly mainFeatures?: readonly Feature[];
  /** `null` for an application without a window. */
  readonly rendererFeatures?: readonly Feature[] | null;
  /** Lets messages wait for `propagateMessages`. */
  readonly asyncMessageBridge?: boolean;
} = {}) => {
  const bridge = getMessageBridgeFake();
  bridge.setAsync(asyncMessageBridge);

  const main = createSide(
    "main-test",
    [...mainFeatures, ...mainBaseFeatures],
    bridge.involveMainLikeDi,
  );
  const files = getOverrideForFs();
  main.di.override(fsInjectable, () => files);

  const window =
    rendererFeatures &&
    createSide(
      "renderer-test",
      [...rendererFeatures, ...windowBaseFeatures, ...(page?.shownWindowFeatures ?? [])],
      bridge.involveRendererLikeDi,
    );
  window?.di.register(getAnsweringAtOnce(main.di));

  const startApplication = async () => {
    await main.start();
    await window?.start();
    await page?.act(() => {});
  };

  const quitApplication = async () => {
    await window?.close();
    await main.close();
    window?.empty();
    main.empty();
  };

  return {
    mainDi: main.di,
    get rendererDi() {
      if (!window) {
        throw new Error(
          "Tried to get rendererDi but the application stub was configured to be main only",
        );
      }

      return window.di;
    },
    startApplication,
    quitApplication,
    /** What the test has registered and overridden is there again afterwards, and so are the files. */
    restartApplication: async () => {
      await quitApplication();
      main.refill();
      window?.refill();
      await startApplication();
    },
    /** Delivers the waiting messages, and those sent meanwhile. */
    propagateMessages: () => bridge.messagePropagationRecursive(),
    ...(page?.createScreen(window?.di) as Screen),
  };
};
