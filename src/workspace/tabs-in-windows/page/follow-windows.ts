import { reaction, runInAction } from "mobx";
import { getInstantInjectableBunch } from "#core/application/instants/contracts.ts";
import { setControlledTimeoutInjectionToken } from "#core/timers/contracts.ts";
import { mainViewTabHostKind } from "#workspace/main-view/contracts.ts";
import { forgetReleasedTabInjectionToken } from "#workspace/tabs/contracts.ts";
import { tabWindowsInjectable } from "./shown-tabs.ts";
import { tabWindow } from "./tab-window.tsx";

/** All windows close as the application quits. Those are to be there again at the next start. */
const timeToQuit = 3_000;

/** Opens the windows that were there when the application quit. */
export const reopenTabWindows = getInstantInjectableBunch({
  id: "reopen-tab-windows",
  windows: ["application"],
  run: {
    instantiate: (di) => () => async () => {
      const windows = await di.inject(tabWindowsInjectable)().promise();
      const isOpen = di.inject(tabWindow.isSubWindowOpen)();

      await Promise.all(
        [...windows.keys()].map(async (id) => {
          if (!(await isOpen(id))) {
            await di.inject(tabWindow.openSubWindow)()({ id, params: undefined });
          }
        }),
      );
    },
  },
});

/** Closes tabs for good with the window that showed them. Every window does so, since any may be the last. */
export const followTabWindows = getInstantInjectableBunch({
  id: "follow-tab-windows",
  run: {
    consumptions: [forgetReleasedTabInjectionToken, setControlledTimeoutInjectionToken],
    instantiate: (di) => () => async () => {
      const windows = await di.inject(tabWindowsInjectable)().promise();
      const forget = di.inject(forgetReleasedTabInjectionToken.for(mainViewTabHostKind))();
      const isOpen = (id: string) => di.inject(tabWindow.isSubWindowOpenReactive)(id).get();

      const close = async (id: string) => {
        const { shownTab, earlierTabs = [] } = windows.get(id) ?? {};

        if (!isOpen(id)) {
          runInAction(() => windows.delete(id));
          await Promise.all([...earlierTabs, ...(shownTab ? [shownTab] : [])].map(forget));
        }
      };

      return reaction(
        () => [...windows.keys()].filter(isOpen),
        (open, before) => {
          for (const id of before.filter((its) => !open.includes(its))) {
            di.inject(setControlledTimeoutInjectionToken)()(() => void close(id), timeToQuit);
          }
        },
      );
    },
  },
});
