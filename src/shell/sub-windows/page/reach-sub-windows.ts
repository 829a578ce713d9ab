/*
 * Gives a window the means to open, reach, name and list sub-windows. Actions turn the window or
 * its id into a ref and go to main as requests. The list is followed over a computed channel
 * instead, and one shared computed feeds the reactive readers. It is undefined until main has told
 * it: the reactive readers take that as empty, while the asynchronous one waits.
 */
import { computed } from "mobx";
import { followComputedChannelInjectionToken } from "#core/computed-channels/contracts.ts";
import { getInjectable2, make, provide } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { requestFromChannelInjectionToken } from "#core/messaging/contracts.ts";
import { waitUntilDefined } from "#core/utilities/reactive/wait-until-defined.ts";
import {
  isWindowIncomplete,
  subWindowRefInjectionToken,
} from "#shell/window-messaging/contracts.ts";
import {
  dismissSubWindowChannel,
  hasSubWindowChannel,
  openSubWindowsChannel,
  raiseSubWindowChannel,
  renameSubWindowChannel,
  retitleSubWindowChannel,
  spawnSubWindowChannel,
} from "../channels.ts";
import {
  closeAnySubWindowInjectionToken,
  dismissSubWindowInjectionToken,
  getSubWindowKey,
  hasSubWindowInjectionToken,
  hasSubWindowReactiveInjectionToken,
  isLoadingWhatSubWindowsRenderInjectionToken,
  nameSubWindowInjectionToken,
  parseSubWindowKey,
  raiseSubWindowInjectionToken,
  renameAnySubWindowInjectionToken,
  retitleSubWindowInjectionToken,
  spawnSubWindowInjectionToken,
  subWindowsInjectionToken,
  subWindowsReactiveInjectionToken,
  toSubWindowRef,
} from "../contracts.ts";

export const spawnSubWindowInjectable = provide(spawnSubWindowInjectionToken, (di) => {
  const request = di.inject(requestFromChannelInjectionToken);

  // The ref is spread after the options and the configuration, so that neither can replace the
  // kind and id. Main gets one flat request and takes the placement and the cursor wish out of it
  // again.
  return ({ window, configuration, continuesOpeningOf, ...options }) =>
    request(spawnSubWindowChannel, {
      ...options,
      ...configuration,
      ...toSubWindowRef(window),
      continuesOpeningOf: continuesOpeningOf && toSubWindowRef(continuesOpeningOf),
    });
});

export const raiseSubWindowInjectable = provide(raiseSubWindowInjectionToken, (di) => {
  const request = di.inject(requestFromChannelInjectionToken);

  // A placement among the options is applied by main before it focuses the window.
  return (window, options) =>
    request(raiseSubWindowChannel, { ...toSubWindowRef(window), ...options });
});

export const dismissSubWindowInjectable = provide(dismissSubWindowInjectionToken, (di) => {
  const request = di.inject(requestFromChannelInjectionToken);

  return (window) => request(dismissSubWindowChannel, toSubWindowRef(window));
});

export const nameSubWindowInjectable = provide(nameSubWindowInjectionToken, (di) => {
  const request = di.inject(requestFromChannelInjectionToken);

  // Main treats this as a name from outside: a blank one is ignored, and after any other the
  // titles that the page gives itself no longer count.
  return (window, name) => request(renameSubWindowChannel, { ...toSubWindowRef(window), name });
});

export const retitleSubWindowInjectable = provide(retitleSubWindowInjectionToken, (di) => {
  const request = di.inject(requestFromChannelInjectionToken);

  // In a window without a ref the loop has no turn and nothing is sent. For a sub-window, main
  // drops the title if the window has a name from outside.
  return async (title) => {
    // The application window has a name of its own.
    for (const ref of di.injectMany(subWindowRefInjectionToken)) {
      await request(retitleSubWindowChannel, { ...ref, title });
    }
  };
});

export const hasSubWindowInjectable = provide(hasSubWindowInjectionToken, (di) => {
  const request = di.inject(requestFromChannelInjectionToken);

  // Main looks in its map, so a window that is still opening counts as there.
  return (window) => request(hasSubWindowChannel, toSubWindowRef(window));
});

/** Nothing until main has told this window. From then on it is followed as long as the window is there. */
export const knownSubWindowsInjectable = make("known-sub-windows", (di) => {
  const open = di.inject(followComputedChannelInjectionToken)({
    channel: openSubWindowsChannel,
    pendingValue: undefined,
  })();

  // The keys are made here, so that readers can compare plain strings. Kept alive, as a computed
  // that nobody observes would otherwise work out the list again at each read.
  return computed(
    () =>
      open.get()?.map(({ opening, title, ...window }) => ({
        id: getSubWindowKey(window),
        openingId: getSubWindowKey(opening),
        title,
      })),
    { keepAlive: true },
  );
});

export const hasSubWindowReactiveInjectable = getInjectable2({
  id: "has-sub-window-reactive",
  injectionToken: hasSubWindowReactiveInjectionToken,
  instantiate: (di) => (window) => {
    const known = di.inject(knownSubWindowsInjectable)();
    const key = getSubWindowKey(toSubWindowRef(window));

    // Matches as main's own search does, by key or by opening. If B is open and continues A, which
    // has closed, both A and B give true. While the list is unknown the answer is false.
    return computed(
      () => known.get()?.some(({ id, openingId }) => id === key || openingId === key) === true,
    );
  },
});

export const subWindowsReactiveInjectable = provide(subWindowsReactiveInjectionToken, (di) => {
  const known = di.inject(knownSubWindowsInjectable);

  // An unknown list reads as empty here, so a reader can't tell "none open" from "not told yet".
  return computed(() => (known.get() ?? []).map(({ id, title }) => ({ id, title })));
});

export const subWindowsInjectable = provide(subWindowsInjectionToken, (di) => async () => {
  // After this wait the empty list below means that no sub-window is open, and no longer that main
  // hasn't answered.
  await waitUntilDefined(di.inject(knownSubWindowsInjectable));

  return di.inject(subWindowsReactiveInjectionToken).get();
});

export const closeAnySubWindowInjectable = provide(closeAnySubWindowInjectionToken, (di) => {
  const request = di.inject(requestFromChannelInjectionToken);

  return async (id) => {
    // An id that can't be parsed as a sub-window's key gives no ref, and then nothing is asked of
    // main.
    const ref = parseSubWindowKey(id);

    if (ref) {
      await request(dismissSubWindowChannel, ref);
    }
  };
});

export const renameAnySubWindowInjectable = provide(renameAnySubWindowInjectionToken, (di) => {
  const request = di.inject(requestFromChannelInjectionToken);

  return async (id, name) => {
    // As with closing, an id without a ref is passed over. Otherwise main handles it like any name
    // from outside.
    const ref = parseSubWindowKey(id);

    if (ref) {
      await request(renameSubWindowChannel, { ...ref, name });
    }
  };
});

export const isLoadingWhatSubWindowsRenderInjectable = provide(
  isLoadingWhatSubWindowsRenderInjectionToken,
  (di) => {
    const getAll = di.inject(computedInjectManyInjectionToken);

    // The check is handed an injector with reactive results, so the answer is worked out again
    // when those results change.
    return computed(() => isWindowIncomplete(getAll));
  },
);
