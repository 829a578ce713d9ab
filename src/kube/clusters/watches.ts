/*
 * Keeps a counter in a MobX box and hands out an action that raises it by one, so that whatever
 * observes the box reacts to every bump.
 */
import { action, observable } from "mobx";
import { provide } from "#core/container/injectable.ts";
import {
  bumpReestablishWatchesSignalInjectionToken,
  reestablishWatchesSignalInjectionToken,
} from "./contracts.ts";

export const reestablishWatchesSignalInjectable = provide(
  reestablishWatchesSignalInjectionToken,
  () => observable.box(0),
);

export const bumpReestablishWatchesSignalInjectable = provide(
  bumpReestablishWatchesSignalInjectionToken,
  (di) => {
    const signal = di.inject(reestablishWatchesSignalInjectionToken);

    return action(() => signal.set(signal.get() + 1));
  },
);
