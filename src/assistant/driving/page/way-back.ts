/*
 * Remembers the current history item and the focused window when driving starts, so that the user
 * can be led back to both. `hold` starts the window request without waiting for it, and a failed
 * request counts as no window. `goBack` calls the item's callback first and only then awaits that
 * request and asks for the focus.
 */
import { computed, observable, runInAction } from "mobx";
import {
  type DrivableWindowRef,
  focusDrivableWindowChannel,
  focusedDrivableWindowChannel,
} from "#core/ai-tool-driving/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { noop } from "#core/utilities/values/defined.ts";
import {
  currentHistoryItemInjectionToken,
  type HistoryItem,
} from "#workspace/navigation/history/contracts.ts";

type Held = {
  readonly item: HistoryItem | undefined;
  readonly window: Promise<DrivableWindowRef | undefined>;
};

/** Where the user was when a tool began to drive. */
export const wayBackInjectable = make("ai-tool-driving-way-back", (di) => {
  const current = di.inject(currentHistoryItemInjectionToken);
  const request = di.inject(requestFromChannelInjectionToken);
  const held = observable.box<Held | undefined>(undefined, { deep: false });

  return {
    hold: () =>
      runInAction(() =>
        held.set({
          item: current.get(),
          window: request(focusedDrivableWindowChannel).catch(() => undefined),
        }),
      ),

    /** There is a way back only where the driver has led the user away. */
    leave: () =>
      runInAction(() => {
        // Items are compared by identity, and a later `goBack` then has neither an item nor a
        // window to return to.
        if (held.get()?.item === current.get()) {
          held.set(undefined);
        }
      }),

    wayBack: computed(() => {
      const { item } = held.get() ?? {};

      return item && { reachable: item === current.get() || item.isEnabled.get() };
    }),

    goBack: async () => {
      const { item, window } = held.get() ?? {};
      // Cleared before the first await, so that a second call finds nothing held and a newer
      // `hold` is not wiped.
      runInAction(() => held.set(undefined));

      if (item && item !== current.get()) {
        await item.callback();
      }

      const focused = await window;

      if (focused) {
        await request(focusDrivableWindowChannel, focused).catch(noop);
      }
    },
  };
});
