/*
 * Remembers for a limited time what sub-windows were when they closed, so that they can be
 * described afterwards. A message about a closed window stores its descriptor in a persisted map
 * under the window's key, and a request reads it from there. Old entries are removed only when
 * another window is kept, so reading checks the age again.
 */
import { runInAction } from "mobx";
import { withOrphanPromiseForInjectionToken } from "#core/basics/contracts.ts";
import { make } from "#core/container/injectable.ts";
import {
  getMessageChannelListenerInjectable,
  getRequestChannelListenerInjectable,
} from "#core/messaging/contracts.ts";
import type { SubWindowRef } from "#shell/window-messaging/contracts.ts";
import { getPersistableMapInjectableBunch } from "#storage/persisted-state/persistables/contracts.ts";
import {
  describeClosedSubWindowChannel,
  type SubWindowDescriptor,
  subWindowClosedChannel,
} from "../channels.ts";
import { getSubWindowKey } from "../contracts.ts";
import { findSubWindowInjectable } from "./open-sub-windows.ts";

/**
 * 180 days in milliseconds, 15,552,000,000.
 */
const timeToKeep = 180 * 24 * 60 * 60 * 1000;

type ClosedSubWindow = { readonly closedAt: number; readonly descriptor: SubWindowDescriptor };

/** By the keys of the windows. */
export const closedSubWindowsInjectableBunch = getPersistableMapInjectableBunch<
  string,
  ClosedSubWindow
>()({ id: "closed-sub-windows" });

/**
 * An entry of exactly 180 days still counts, and one a millisecond older doesn't.
 */
const isOutdated = ({ closedAt }: ClosedSubWindow) => Date.now() - closedAt > timeToKeep;

/** Keeps what is to be known of a window once it is closed. */
export const keepSubWindowInjectable = make("keep-sub-window", (di) =>
  di.inject(withOrphanPromiseForInjectionToken)("keep-sub-window")(
    async ({
      window,
      descriptor,
    }: {
      readonly window: SubWindowRef;
      readonly descriptor: SubWindowDescriptor;
    }) => {
      // The map must be there before the action starts, because an action covers only what runs
      // synchronously.
      const closed = await di.inject(closedSubWindowsInjectableBunch.persistable);

      // Removing and adding in one action lets observers see a single change.
      runInAction(() => {
        for (const [key, other] of closed) {
          if (isOutdated(other)) {
            closed.delete(key);
          }
        }

        // A window that closes again under the same key replaces its earlier entry, and its time
        // starts anew.
        closed.set(getSubWindowKey(window), { closedAt: Date.now(), descriptor });
      });
    },
  ),
);

export const keepClosedSubWindowInjectable = getMessageChannelListenerInjectable({
  id: "keep-closed-sub-window",
  channel: subWindowClosedChannel,
  getHandler: (di) => di.inject(keepSubWindowInjectable),
});

/** Nothing for a window that is open. */
export const describeClosedSubWindowInjectable = make(
  "describe-closed-sub-window",
  (di) => async (window: SubWindowRef) => {
    const closed = await di.inject(closedSubWindowsInjectableBunch.persistable);
    const found = closed.get(getSubWindowKey(window));

    // The entry stays in the map when its window opens again, so openness is checked here, after
    // the await, against the windows open by then.
    return found && !isOutdated(found) && !di.inject(findSubWindowInjectable)(window)
      ? found.descriptor
      : undefined;
  },
);

export const describeClosedSubWindowListenerInjectable = getRequestChannelListenerInjectable({
  channel: describeClosedSubWindowChannel,
  getHandler: (di) => di.inject(describeClosedSubWindowInjectable),
});
