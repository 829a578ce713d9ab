/*
 * Keeps a list of the connected displays by asking for it at intervals, but only while someone
 * observes the computed value. A read outside a reaction gives the last known list, which is empty
 * at first.
 */
import {
  comparer,
  computed,
  observable,
  onBecomeObserved,
  onBecomeUnobserved,
  runInAction,
} from "mobx";
import { provide } from "#core/container/injectable.ts";
import { desktopInjectionToken } from "#core/desktop-access/main/contracts.ts";
import type { Display } from "#desktop/contracts.ts";
import { displaysInjectionToken } from "./contracts.ts";

/** Nothing tells of changes, so it is looked for them this often. */
const lookEvery = 2_000;

export const connectedDisplaysInjectable = provide(displaysInjectionToken, (di) => {
  const { windows } = di.inject(desktopInjectionToken);
  // Compared by content, so a look that finds the same displays notifies nobody.
  const displays = observable.box<readonly Display[]>([], {
    deep: false,
    equals: comparer.structural,
  });
  let timer: NodeJS.Timeout | undefined;

  const look = () =>
    windows.displays().then(
      (connected) => runInAction(() => displays.set(connected)),
      // The browser has ended.
      () => {},
    );

  // The first look comes at once, as the interval alone would leave the list stale for two
  // seconds. The timer is unreferenced and doesn't keep the process alive.
  onBecomeObserved(displays, () => {
    void look();
    timer = setInterval(look, lookEvery).unref();
  });
  onBecomeUnobserved(displays, () => clearInterval(timer));

  return computed(() => displays.get());
});
